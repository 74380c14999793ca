/*
 * Lays two things over each page that want the pointer: a plain button, and a box that claims the
 * pointer when it is pressed. Both push what happens to them into the one array the caller passes,
 * in the order in which it happens.
 */
import { type PageBuilder, usePointerClaim } from "@paperlon/viewer";

/** Puts a button along every page's left edge, and beside it something that drags by itself. */
export function buildOverlay(events: string[]): PageBuilder {
  return (pageIndex, content) => (
    <div style={{ position: "relative" }}>
      {content}
      <button
        type="button"
        style={{ position: "absolute", inset: 0, width: 80, opacity: 0.5 }}
        onClick={() => events.push(`press ${pageIndex + 1}`)}
      >
        {`Press ${pageIndex + 1}`}
      </button>
      <Draggable events={events} />
    </div>
  );
}

function Draggable({ events }: { events: string[] }) {
  const claim = usePointerClaim();
  return (
    <div
      style={{ position: "absolute", top: 300, left: 100, width: 100, height: 100, opacity: 0.5 }}
      onPointerDown={(event) => {
        const { clientX, clientY } = event;
        claim(event, {
          // Each move tells the whole way since the press: down at 150, now at 170, gives 20.
          move: (next) => events.push(`drag ${next.clientX - clientX},${next.clientY - clientY}`),
          up: () => events.push("drop"),
          cancel: () => events.push("cancel"),
        });
      }}
    />
  );
}
