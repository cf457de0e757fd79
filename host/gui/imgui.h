// Dear ImGui with its names of today, also on Debian 12, which has 1.86.
#pragma once

#include <SDL.h>
#include <imgui.h>

#if IMGUI_VERSION_NUM >= 18700
#include <backends/imgui_impl_sdl2.h>

inline ImGuiKey keyIndex(ImGuiKey key) { return key; }
#else
#include <backends/imgui_impl_sdl.h>

inline constexpr ImGuiKey ImGuiKey_KeypadEnter = ImGuiKey_KeyPadEnter;

inline int keyIndex(ImGuiKey key) { return ImGui::GetKeyIndex(key); }

inline void ImGui_ImplSDL2_InitForSDLRenderer(SDL_Window *window, SDL_Renderer *) {
  ImGui_ImplSDL2_InitForSDLRenderer(window);
}
#endif
