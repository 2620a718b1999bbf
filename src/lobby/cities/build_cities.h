#pragma once

namespace ludo {

class LobbyMainView;
class NavigationBar;
class SceneObject;

// Builds the cities into the lobby screen: the carousel, the appearance of the first city and the unlocking of the others.
void BuildCities(LobbyMainView& view, NavigationBar& navigationBar);
// Builds the two popups that explain a city, which keep the view's buttons bright.
void BuildCityPopups(SceneObject& parent, LobbyMainView& view);

}  // namespace ludo
