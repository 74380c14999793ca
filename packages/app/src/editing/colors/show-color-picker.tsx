/*
 * Opens a sheet and gives the chosen colour as a promise. The sheet holds the colour in its own
 * state; tabs, opacity slider and saved colours read it and write it back, and nothing reaches the
 * caller until the close button hands it over. Tabs and the screen picker change red, green and
 * blue only, while the opacity slider and the saved colours set the whole colour.
 */
import { pickScreenColor } from "@paperlon/platform";
import { useState } from "react";
import { Heading } from "react-aria-components";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useRoute } from "../../navigation/route-context.ts";
import { type Color, channelOf, white, withChannel } from "./color.ts";
import { OpacitySlider } from "./color-sliders.tsx";
import { GridTab, SlidersTab, SpectrumTab } from "./color-tabs.tsx";
import { SavedColors } from "./saved-colors.tsx";
import styles from "./show-color-picker.module.css";

/** Lets the user choose any colour and its opacity. Completes with nothing when back closes it. */
export function showColorPicker(color: Color = white): Promise<Color | undefined> {
  return appRouter.show<Color>((close) => <CustomColorPicker initial={color} close={close} />);
}

/** The browser picks from the screen as it was a moment ago, in milliseconds. */
const settleTime = 100;

/**
 * The keys are also the names of the labels in `tr`, and their order is the order of the tabs.
 */
const tabs = { gridOption: GridTab, spectrumOption: SpectrumTab, slidersOption: SlidersTab };
type TabName = keyof typeof tabs;

interface CustomColorPickerProps {
  initial: Color;
  close: (color: Color) => void;
}

function CustomColorPicker({ initial, close }: CustomColorPickerProps) {
  const tr = useL10n();
  const { route } = useRoute();
  // `initial` counts for the first render alone. From there a tab's choice keeps the opacity: with
  // 0x80 set, white comes in as 0x80ffffff.
  const [color, setColor] = useState(initial);
  const [tab, setTab] = useState<TabName>("gridOption");
  /** The opacity is chosen by itself. */
  const changeHue = (next: Color) =>
    setColor(withChannel(next, "alpha", channelOf(color, "alpha")));
  const pick = async () => {
    // What people want to pick from lies below.
    document.body.dataset.bare = "";
    await new Promise((resolve) => setTimeout(resolve, settleTime));
    // Another route may have come on top during the wait; then nothing is picked. The `!` holds
    // because the button is there only if the platform has a picker.
    const picked = appRouter.top === route ? await pickScreenColor!() : undefined;
    delete document.body.dataset.bare;
    if (picked !== undefined) changeHue(picked);
  };
  const Tab = tabs[tab];
  return (
    <BottomSheet isDismissable={false} className={styles.sheet}>
      <div className={styles.picker}>
        <header className={styles.header}>
          <Heading slot="title">{tr.colorsOption}</Heading>
          {pickScreenColor && <IconButton icon="pickColor" label={tr.pickColor} onClick={pick} />}
          <IconButton icon="close" label={tr.done} size={18} onClick={() => close(color)} />
        </header>
        <div className={styles.tabs} role="radiogroup" aria-label={tr.colorsOption}>
          {(Object.keys(tabs) as TabName[]).map((name) => (
            <label key={name}>
              <input type="radio" name="tab" checked={name === tab} onChange={() => setTab(name)} />
              {tr[name]}
            </label>
          ))}
        </div>
        <div key={tab} className={styles.tab}>
          <Tab color={color} onChange={changeHue} />
        </div>
        <OpacitySlider color={color} onChange={setColor} />
        <SavedColors color={color} onChange={setColor} />
      </div>
    </BottomSheet>
  );
}
