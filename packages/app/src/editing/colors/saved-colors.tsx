/*
 * Shows the current colour as a preview, with saved ones to choose from. The list is read from
 * SavedColorCubit through useStateOf, and the button adds the current colour to it, while a tap on
 * a swatch goes to `onChange` and leaves the list alone.
 */
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { type Color, toCss } from "./color.ts";
import { SavedColorCubit } from "./saved-color-cubit.ts";
import styles from "./saved-colors.module.css";
import { Swatches } from "./swatches.tsx";

/** So many are shown, before the button that adds one. */
const mostShown = 9;

interface SavedColorsProps {
  color: Color;
  onChange: (color: Color) => void;
}

/** The colour as it is, and the user's own colours. */
export function SavedColors({ color, onChange }: SavedColorsProps) {
  const tr = useL10n();
  const cubit = registry.get(SavedColorCubit);
  const saved = useStateOf(cubit).slice(0, mostShown);
  // A gradient of one colour, since a plain colour may only be the lowest background layer; the
  // chequers show through once the opacity is below 255.
  const preview = `linear-gradient(${toCss(color)} 0 0), var(--chequers)`;
  return (
    <div className={styles.saved}>
      <div className={styles.preview} style={{ background: preview }} />
      <div className={styles.colors}>
        <Swatches colors={saved} color={color} onChange={onChange} />
        <IconButton
          icon="addCircle"
          label={tr.add}
          size={30}
          onClick={() => cubit.addToHead(color)}
        />
      </div>
    </div>
  );
}
