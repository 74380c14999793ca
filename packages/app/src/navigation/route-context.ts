import { createContext, useContext, useEffect, useEffectEvent, useMemo } from "react";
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

let lastOrder = 0;

/**
 * Takes over what back does on this page for as long as there is a handler. Of several, the one
 * that came last decides, such as that of a search which was opened on the page. What a handler gives
 * completes once it has closed the page, or the user stays. "ignored" has back do nothing.
 */
export function useBackGuard(handler: (() => unknown) | "ignored" | undefined): void {
  const { route } = useRoute();
  const isIgnored = handler === "ignored";
  const onBack = useEffectEvent(() => !isIgnored && handler?.());
  const isGuarded = handler !== undefined;
  // The effects of a part run before those of what it is in, which was there first.
  const order = useMemo(() => (isGuarded ? ++lastOrder : undefined), [isGuarded]);
  useEffect(() => {
    if (order === undefined) return;
    return appRouter.guard(route, { order, onBack: isIgnored ? undefined : () => onBack() });
  }, [route, order, isIgnored]);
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
