import { createContext, useContext, useEffect, useEffectEvent } from "react";
import { appRouter, type OpenRoute, type RouteObserver } from "./app-router.ts";

export interface RouteContextValue {
  route: OpenRoute;
  isLeaving: boolean;
}

export const RouteContext = createContext<RouteContextValue | undefined>(undefined);

/** What the view is in: its page, dialog or sheet. */
export function useRoute(): RouteContextValue {
  return useContext(RouteContext)!;
}

/** The page's own state holder of that type, made when it is first asked for. */
export function usePageHolder<T>(type: new () => T): T {
  return useRoute().route.holders.get(type);
}

/** Takes over what back does on this page. Without a handler, back closes it. */
export function useBackGuard(handler: (() => void) | undefined): void {
  const { route } = useRoute();
  const onBack = useEffectEvent(() => handler?.());
  const isGuarded = handler !== undefined;
  useEffect(() => {
    if (!isGuarded) return;
    appRouter.guard(route, () => onBack());
    return () => appRouter.guard(route, undefined);
  }, [route, isGuarded]);
}

/** Tells the page what happens above it. */
export function useRouteObserver(observer: RouteObserver): void {
  const { route } = useRoute();
  const didPushNext = useEffectEvent(() => observer.didPushNext?.());
  const didPopNext = useEffectEvent(() => observer.didPopNext?.());
  useEffect(() => {
    const subscription = { didPushNext: () => didPushNext(), didPopNext: () => didPopNext() };
    route.observers.add(subscription);
    return () => {
      route.observers.delete(subscription);
    };
  }, [route]);
}
