import {
  type ComponentType,
  memo,
  type ReactNode,
  useLayoutEffect,
  useMemo,
  useRef,
  useSyncExternalStore,
} from "react";
import { useStateOf } from "../state/use-state-of.ts";
import type { ValueCubit } from "../state/value-cubit.ts";
import { appRouter, type OpenRoute, type PageContent } from "./app-router.ts";
import { RouteContext } from "./route-context.ts";
import styles from "./router-view.module.css";
import type { Screens } from "./routes.ts";

interface RouterViewProps {
  /** Those that are there. More may come. */
  screens: ValueCubit<Partial<Screens>>;
  /** Stands on a page whose screen is still to come. */
  placeholder: ReactNode;
}

/** Draws what the router has open, and what is still leaving. */
export function RouterView(props: RouterViewProps) {
  const { open, leaving } = useStateOf(appRouter.stack);
  const highestPage = open.findLast(isPage);
  return [...open, ...leaving]
    .sort((a, b) => a.key - b.key)
    .map((route) => (
      <RouteView
        key={route.key}
        route={route}
        {...props}
        isLeaving={leaving.includes(route)}
        isCovered={isPage(route) && route.key < highestPage!.key}
      />
    ));
}

interface RouteViewProps extends RouterViewProps {
  route: OpenRoute;
  isLeaving: boolean;
  isCovered: boolean;
}

const RouteView = memo(function RouteView({ route, ...props }: RouteViewProps) {
  const { content, key } = route;
  const { isLeaving } = props;
  const context = useMemo(() => ({ route, isLeaving }), [route, isLeaving]);
  return (
    <RouteContext value={context}>
      {typeof content === "function" ? (
        content()
      ) : (
        <Page content={content} level={key} {...props} />
      )}
    </RouteContext>
  );
});

interface PageProps extends Omit<RouteViewProps, "route"> {
  content: PageContent;
  level: number;
}

function Page({ content, screens, placeholder, isLeaving, isCovered, level }: PageProps) {
  const page = useRef<HTMLDivElement>(null);
  const isShown = !isLeaving && !isCovered;
  const getScreen = () => screens.state[content.name] as ComponentType<object> | undefined;
  // A page that was left before its screen came needs none any more.
  const Screen = useSyncExternalStore(isLeaving ? hearNothing : screens.listen, getScreen);

  // Screen readers say what a page is about when the focus comes to it.
  useLayoutEffect(() => {
    const titles = isShown && Screen ? [...page.current!.querySelectorAll("h1")] : [];
    const title = titles.find((heading) => heading.checkVisibility());
    page.current!.role = title ? "group" : null;
    page.current!.ariaLabelledByElements = title ? [title] : null;
  }, [isShown, Screen]);

  // The focus moves with the pages, and returns to where it was.
  const lastFocused = useRef<{ element: Element | null; focusVisible: boolean }>(undefined);
  useLayoutEffect(() => {
    if (!isShown) return;
    const element = page.current!;
    const { element: last, focusVisible = false } = lastFocused.current ?? {};
    const target = last instanceof HTMLElement && element.contains(last) ? last : element;
    // A new page may begin in one of its fields.
    if (!element.contains(document.activeElement)) {
      target.focus({ preventScroll: true, focusVisible });
      // The shell may show another list than the one that was left.
      if (document.activeElement !== target) element.focus({ preventScroll: true });
    }
    return () => {
      const { activeElement } = document;
      const isVisible = activeElement?.matches(":focus-visible") ?? false;
      lastFocused.current = { element: activeElement, focusVisible: isVisible };
    };
  }, [isShown]);

  const isStill = content.name === "ShellRoute" || content.name === "SplashRoute";
  // A covered page keeps it, and so doesn't arrive once more when it is uncovered.
  const motion = isLeaving ? styles.leaving : isStill ? "" : styles.arriving;
  return (
    <div
      ref={page}
      className={`${styles.page} ${motion} ${isCovered ? styles.covered : ""}`}
      style={{ zIndex: level }}
      tabIndex={-1}
      // What lies on a document would take taps for itself, and what is typed then.
      inert={isLeaving}
    >
      {Screen ? <Screen {...content.values} /> : placeholder}
    </div>
  );
}

const hearNothing = () => () => {};

function isPage({ content }: OpenRoute): boolean {
  return typeof content !== "function";
}
