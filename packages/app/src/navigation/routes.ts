import type { ComponentType } from "react";

/** Every screen by the name of its route, with what it takes. Each screen adds its own here. */
// biome-ignore lint/suspicious/noEmptyInterface: the screens fill it
export interface Routes {}

export type RouteName = keyof Routes;

/** What a route needs to be opened: nothing, when its screen takes nothing. */
export type RouteValues<Name extends RouteName> = object extends Routes[Name]
  ? []
  : [values: Routes[Name]];

/** The screen behind each route. */
export type Screens = { readonly [Name in RouteName]: ComponentType<Routes[Name]> };
