#pragma once
#include <imgui/imgui.h>

// A peer that draws a page of the game's size, up to what it would send to the screen.
struct ImmediateGui {
    ImmediateGui() {
        ImGui::CreateContext();
        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        io.DisplaySize = {720, 1280};
        io.DeltaTime = 1 / 60.f;
        unsigned char* pixels;
        int width, height;
        io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    }
    ImmediateGui(const ImmediateGui&) = delete;
    ~ImmediateGui() { ImGui::DestroyContext(); }
};
