/*
 * Draws a round face whose features follow a rating from 1 to 5. The disc and its highlight stay
 * the same, while the rest is picked by position from a list of prepared fragments. The first four
 * share one pair of eyes; the last has hearts instead.
 */
import type { ReactNode } from "react";
import { Picture } from "../../elements/icons/picture.tsx";

const line = { stroke: "#6b3d0c", strokeWidth: 4, strokeLinecap: "round" } as const;

const eyes = (
  <g fill="#6b3d0c">
    <ellipse cx="25" cy="31" rx="3.4" ry="4.6" />
    <ellipse cx="47" cy="31" rx="3.4" ry="4.6" />
  </g>
);

/**
 * Has relative commands only, so that it can follow any "M" with a starting point: the best look
 * draws it from 24,25.5 and again from 48,25.5.
 */
const heart =
  "c-2.2-3.6-7.6-2.4-7.6 2 0 3.8 4.4 6.6 7.6 9.4 3.2-2.8 7.6-5.6 7.6-9.4 0-4.4-5.4-5.6-7.6-2z";

/** What the face looks like from the worst rating to the best. */
const looks: readonly ReactNode[] = [
  <>
    {eyes}
    <path {...line} d="m19 23 8-4m26 4-8-4" />
    <ellipse cx="36" cy="51" rx="6.5" ry="8" fill="#6b3d0c" />
    <path fill="#5aa9f2" d="M53 38c3 4.4 5 6.6 5 9.4a5 5 0 0 1-10 0c0-2.8 2-5 5-9.4z" />
  </>,
  <>
    {eyes}
    <path {...line} d="m20 24 6-3m26 3-6-3M25 54c5-8 17-8 22 0" />
  </>,
  <>
    {eyes}
    <path {...line} d="M27 51c5-3.5 13-3.5 18 0" />
  </>,
  <>
    {eyes}
    <path {...line} d="M23 44c5 9.5 21 9.5 26 0" />
  </>,
  <>
    <path fill="var(--brand)" d={`M24 25.5${heart}M48 25.5${heart}`} />
    <path fill="#6b3d0c" d="M22 43h28c0 8.5-6 14.5-14 14.5S22 51.5 22 43z" />
    <path fill="#fff" d="M26 43h20v2.5a2 2 0 0 1-2 2H28a2 2 0 0 1-2-2z" />
  </>,
];

/** How somebody feels who gives so many stars. */
export function RatingFace({ rating }: { rating: number }) {
  // Ratings count from 1 and the list from 0, so 5 picks `looks[4]`. A rating outside 1 to 5
  // leaves the disc without features.
  return (
    <Picture width={72} height={72}>
      <circle cx="36" cy="36" r="33" fill="#ffc93c" />
      <path
        fill="#fff"
        opacity="0.35"
        d="M13 30A24 24 0 0 1 32 11.5c2.5-.4 3 3 .6 3.6A21 21 0 0 0 16.6 31c-.6 2.4-4 1.5-3.6-1z"
      />
      {looks[rating - 1]}
    </Picture>
  );
}
