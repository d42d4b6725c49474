/*
 * Turns a list of floats into texts and joins texts with a separator between neighbours.
 */
#pragma once
#include "base/Format.h"
#include <string>
#include <vector>

class Extensions {
public:
    static std::vector<std::string> ToStrings(const std::vector<float>& objectArray) {
        std::vector<std::string> texts;
        for (float value : objectArray) texts.push_back(base::FormatArg(value).text());
        return texts;
    }
    static std::string Join(const std::vector<std::string>& stringArray, std::string_view separator) {
        std::string joined;
        for (const std::string& text : stringArray) {
            /* Compares addresses, not contents, so equal texts are still separated: "1", "1" with
               "," gives "1,1". An empty list never gets here. */
            if (&text != &stringArray.front()) joined += separator;
            joined += text;
        }
        return joined;
    }
};
