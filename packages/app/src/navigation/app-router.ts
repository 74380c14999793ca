import type { ReactNode } from "react";
import { logger } from "../logger.ts";
import { Holders, registry } from "../state/holders.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { BrowserHistory } from "./browser-history.ts";
import type { RouteName, Routes, RouteValues } from "./routes.ts";
import { TapGuard } from "./tap-guard.ts";

/** Something open on the screen: a page, or a dialog or sheet above it. */
export interface OpenRoute {
  /** Rises with every opening, so that later ones lie above earlier ones. */
  readonly key: number;
  readonly content: PageContent | (() => ReactNode);
  /** The state holders that live as long as the page. */
  readonly holders: Holders;
  readonly observers: Set<RouteObserver>;
  readonly complete: (result: unknown) => void;
  /** What wants back for itself, the latest last. Without any, back closes the route. */
  readonly guards: BackGuard[];
}

export interface BackGuard {
  /** Rises with every guard that comes to want back. */
  readonly order: number;
  /**
   * What it gives completes once the page has closed, or the user has decided to stay. Without it back
   * does nothing there, and nothing is lost when the page closes.
   */
  readonly onBack?: (() => unknown) | undefined;
}

export interface PageContent {
  readonly name: RouteName;
  readonly values: object;
}

export interface RouteObserver {
  /** Something was opened above. */
  didPushNext?(): void;
  /** What was above has closed. */
  didPopNext?(): void;
}

export interface RouteStack {
  /** What is open, the lowest first. */
  readonly open: readonly OpenRoute[];
  /** What was closed and is still moving out of sight. */
  readonly leaving: readonly OpenRoute[];
}

/** The longest time that something closed stays in sight, in milliseconds. */
const leavingTime = 350;

/** How long what was below gets to follow, in milliseconds. */
const followingTime = 50;

let lastKey = 0;

/** Opens and closes pages, dialogs and sheets, and keeps the browser's back button in step. */
export class AppRouter {
  readonly stack = new ValueCubit<RouteStack>({ open: [], leaving: [] });
  readonly taps = new TapGuard();
  readonly #history = new BrowserHistory(() => this.#back());
  #isBackDisabled = false;
  #coverCount = 0;

  start(): void {
    this.#history.start();
    this.taps.start();
    addEventListener("keydown", (event) => {
      if (isFreeEscape(event)) this.#back();
    });
    addEventListener("beforeunload", (event) => {
      if (this.#isBackDisabled) event.preventDefault();
    });
    for (const type of ["dragover", "drop"] as const) addEventListener(type, refuseDrop);
    void this.push("SplashRoute");
  }

  /** Opens a page. Completes with what it is closed with. */
  push<Name extends RouteName>(name: Name, ...values: RouteValues<Name>): Promise<unknown> {
    return this.#open(this.#all, toPage(name, values));
  }

  /** Opens a page in place of the topmost. */
  replace<Name extends RouteName>(name: Name, ...values: RouteValues<Name>): Promise<unknown> {
    return this.#open(this.#all.slice(0, -1), toPage(name, values));
  }

  /** Opens a page in place of everything. */
  replaceAll<Name extends RouteName>(name: Name, ...values: RouteValues<Name>): Promise<unknown> {
    return this.#open([], toPage(name, values));
  }

  /** Opens a page in place of everything above the shell, or of everything where there is none. */
  pushAboveShell<Name extends RouteName>(
    name: Name,
    ...values: RouteValues<Name>
  ): Promise<unknown> {
    return this.#open(this.#all.slice(0, this.#shellIndex + 1), toPage(name, values));
  }

  /** Closes everything above the shell, which takes the place of everything where there is none. */
  goHome(): void {
    if (this.#shellIndex < 0) void this.replaceAll("ShellRoute");
    else this.popUntil("ShellRoute");
  }

  /** Opens a dialog or a sheet. Completes with what it is closed with, or with nothing. */
  show<Result>(
    render: (close: (result?: Result) => void) => ReactNode,
  ): Promise<Result | undefined> {
    const close = (result?: Result) => {
      const route = this.#all.find(({ content }) => content === draw);
      if (route) this.#close([route], result);
    };
    const draw = () => render(close);
    return this.#open(this.#all, draw) as Promise<Result | undefined>;
  }

  /** Does what back does: the topmost closes, unless something on it has its own way. */
  maybePop(result?: unknown): unknown {
    const guard = this.#all.at(-1)?.guards.at(-1);
    return guard ? guard.onBack?.() : this.pop(result);
  }

  /**
   * Leaves whatever is above the shell as back does, one after the other, and waits for a tool that
   * works and for what covers all of it. False when the user stays somewhere.
   */
  async leaveAll(): Promise<boolean> {
    for (;;) {
      do await new Promise((resolve) => setTimeout(resolve, followingTime));
      while (this.#isBackDisabled || this.#coverCount > 0 || closeDialog(":not([data-unsaved])"));
      const top = this.#all.at(-1)!;
      const guard = top.guards.at(-1);
      if (nameOf(top) === "ShellRoute") return true;
      if (guard?.onBack) {
        await guard.onBack();
        if (this.#all.at(-1) === top && top.guards.at(-1) === guard) return false;
      } else if (this.#all.length > 1) {
        this.pop();
      } else {
        // The first steps of a new user are left by no back either.
        return guard !== undefined;
      }
    }
  }

  /** Closes the topmost. The last page stays. */
  pop(result?: unknown): void {
    if (this.#all.length > 1) this.#close(this.#all.slice(-1), result);
  }

  /** Closes everything above the highest page of that name. */
  popUntil(name: RouteName): void {
    const index = this.#all.findLastIndex((route) => nameOf(route) === name);
    if (index >= 0) this.#close(this.#all.slice(index + 1));
  }

  /**
   * What the user sees now: a page, a dialog or a sheet. Nothing while a page has a dialog of its own open,
   * as for a note: below another page that would be out of sight, and still keep every tap to itself.
   */
  get top(): OpenRoute | undefined {
    return document.querySelector("main dialog:modal") ? undefined : this.#all.at(-1);
  }

  /** Whether a route is still there. Others may lie above it. */
  isOpen(route: OpenRoute): boolean {
    return this.#all.includes(route);
  }

  /** Completes when nothing lies above a route any more; with false when it has closed. */
  async comesUp(route: OpenRoute): Promise<boolean> {
    while (this.isOpen(route) && this.#all.at(-1) !== route) {
      await new Promise<void>((resolve) => {
        const stop = this.stack.listen(() => {
          stop();
          resolve();
        });
      });
    }
    return this.isOpen(route);
  }

  /** The number of open pages. */
  get pageCount(): number {
    return this.#all.filter(nameOf).length;
  }

  /** Lets something on a route decide what back does, until the returned function is called. */
  guard({ guards }: OpenRoute, guard: BackGuard): () => void {
    guards.push(guard);
    guards.sort((a, b) => a.order - b.order);
    this.#keepHistory();
    return () => {
      guards.splice(guards.indexOf(guard), 1);
      this.#keepHistory();
    };
  }

  /** While back is disabled, leaving the application asks first. */
  disableBack(isDisabled: boolean): void {
    this.#isBackDisabled = isDisabled;
    this.#keepHistory();
  }

  /** Lets back close a dialog that covers all routes, whatever opens and closes below it. */
  async cover(closed: Promise<unknown>): Promise<void> {
    this.#coverCount++;
    this.#keepHistory();
    await closed;
    this.#coverCount--;
    this.#keepHistory();
  }

  /** Completes when the history has come to rest: browsers close their dialogs when it moves. */
  rest(): Promise<void> {
    return this.#history.rest();
  }

  #back(): unknown {
    return this.#isBackDisabled || closeDialog() || this.maybePop();
  }

  get #shellIndex(): number {
    return this.#all.findLastIndex((route) => nameOf(route) === "ShellRoute");
  }

  get #all(): readonly OpenRoute[] {
    return this.stack.state.open;
  }

  #open(below: readonly OpenRoute[], content: OpenRoute["content"]): Promise<unknown> {
    return new Promise((complete) => {
      const key = ++lastKey;
      const route: OpenRoute = {
        key,
        content,
        complete,
        holders: new Holders(),
        observers: new Set(),
        guards: [],
      };
      logger.debug(`from ${nameOf(this.#all.at(-1))} to ${nameOf(route)}`);
      this.#change([...below, route]);
    });
  }

  #close(routes: readonly OpenRoute[], result?: unknown): void {
    this.#change(
      this.#all.filter((route) => !routes.includes(route)),
      result,
    );
  }

  #change(open: readonly OpenRoute[], result?: unknown): void {
    const before = this.#all;
    const closed = before.filter((route) => !open.includes(route));
    this.stack.update({ open, leaving: [...this.stack.state.leaving, ...closed] });
    this.#keepHistory();
    if (closed.length > 0) setTimeout(() => this.#forget(closed), leavingTime);

    const [top, topBefore] = [open.at(-1)!, before.at(-1)];
    if (top !== topBefore) {
      this.taps.show(top);
      if (before.includes(top)) for (const observer of top.observers) observer.didPopNext?.();
      else for (const observer of topBefore?.observers ?? []) observer.didPushNext?.();
    }
    for (const route of closed) route.complete(route === topBefore ? result : undefined);
  }

  #forget(routes: readonly OpenRoute[]): void {
    const { open, leaving } = this.stack.state;
    this.stack.update({ open, leaving: leaving.filter((route) => !routes.includes(route)) });
    for (const route of routes) route.holders.close();
  }

  #keepHistory(): void {
    const isLastHeld = this.#isBackDisabled || this.#coverCount > 0 || this.#all[0]?.guards.length;
    this.#history.want(this.#all.length - (isLastHeld ? 0 : 1));
  }
}

export const appRouter = registry.get(AppRouter);

const fields = "textarea, select, input:not([type=radio], [type=checkbox], [type=range])";

/** Whether Escape was pressed where nothing else takes it: neither a field nor a dialog that is open. */
function isFreeEscape({ key, repeat, defaultPrevented, target }: KeyboardEvent): boolean {
  if (key !== "Escape" || repeat || defaultPrevented) return false;
  const field = (target as Element).closest<HTMLInputElement>(fields);
  // The browser empties one for searching first.
  const isFieldDone = !field || (field.type === "search" && field.value === "");
  return isFieldDone && !document.querySelector("dialog:modal");
}

/** Browsers would show what is dropped, and some of them in place of the application. Fields take texts. */
function refuseDrop(event: DragEvent): void {
  const data = event.dataTransfer!;
  // Firefox may name a text that lies below.
  const isField = event.target instanceof Element && event.target.matches(fields);
  if (isField && !data.types.includes("Files")) return;
  event.preventDefault();
  data.dropEffect = "none";
}

/**
 * Closes a dialog of the viewer or an advertisement, if one is open. They are no routes, and lie above
 * all that are, the latest in the document on top.
 */
function closeDialog(which = ""): boolean {
  const dialog = [...document.querySelectorAll<HTMLDialogElement>(`dialog:modal${which}`)].at(-1);
  dialog?.close();
  return dialog !== undefined;
}

function toPage<Name extends RouteName>(name: Name, values: RouteValues<Name>): PageContent {
  return { name, values: (values[0] as Routes[Name] | undefined) ?? {} };
}

function nameOf(route: OpenRoute | undefined): RouteName | null {
  return route && typeof route.content === "object" ? route.content.name : null;
}
