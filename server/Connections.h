#pragma once
#include <httplib.h>

namespace server {

// Gives each connection a thread, as the library wants it, and ends those that take longer than ten seconds for a
// request's head: else a few slow ones would keep all threads from everybody else.
// `next` then says whether a request goes on to who answers it.
void limitHeads(httplib::SSLServer& server, httplib::Server::HandlerWithResponse next);

}
