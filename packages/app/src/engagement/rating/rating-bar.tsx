import { useEffect, useEffectEvent, useRef, useState } from "react";
import styles from "./rating-bar.module.css";

export const mostStars = 5;

interface RatingBarProps {
  /** What a screen reader calls it, and what it says of the rating. */
  label: string;
  description: string;
  onRated: (rating: number) => void;
}

/** Stars that fill under the finger, and count once it is lifted. All are full at first. */
export function RatingBar({ label, description, onRated }: RatingBarProps) {
  const [filled, setFilled] = useState(mostStars);
  const slider = useRef<HTMLInputElement>(null);
  const report = useEffectEvent(() => onRated(slider.current!.valueAsNumber));
  useEffect(() => {
    // React has no event for the end of a drag.
    const { current } = slider;
    const listener = () => report();
    current!.addEventListener("change", listener);
    return () => current!.removeEventListener("change", listener);
  }, []);
  return (
    <div className={styles.bar}>
      {Array.from({ length: mostStars }, (_, index) => (
        <Star key={index} isFull={index < filled} />
      ))}
      <input
        ref={slider}
        type="range"
        min={1}
        max={mostStars}
        value={filled}
        aria-label={label}
        aria-valuetext={description}
        onChange={({ target }) => setFilled(target.valueAsNumber)}
      />
    </div>
  );
}

function Star({ isFull }: { isFull: boolean }) {
  return (
    <svg viewBox="0 0 24 24" className={isFull ? styles.full : ""} aria-hidden="true">
      <path d="m12 2.6 2.8 5.9 6.4.8-4.7 4.5 1.2 6.4-5.7-3.1-5.7 3.1 1.2-6.4-4.7-4.5 6.4-.8z" />
    </svg>
  );
}
