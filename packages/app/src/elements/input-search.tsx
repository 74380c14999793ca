import { keyboard } from "@paperlon/platform";
import { useRef, useState } from "react";
import { useL10n } from "../l10n/l10n.ts";
import { IconButton } from "./icon-button.tsx";
import { Icon } from "./icons/icon.tsx";
import styles from "./input-search.module.css";

interface InputSearchProps {
  /** Hears of every change of the text, also when it is cleared. */
  onChange: (text: string) => void;
  /** Hears of the text when the user is done with it. */
  onSubmit?: (text: string) => void;
  /** Where the user goes on after clearing the text; otherwise it is in the field. */
  onClear?: () => void;
  placeholder?: string;
  look?: "outlined" | "soft" | "plain";
  autoFocus?: boolean;
}

/** The field for what a user searches. */
export function InputSearch(props: InputSearchProps) {
  const { onChange, onSubmit, onClear, placeholder, look = "outlined", autoFocus } = props;
  const tr = useL10n();
  const input = useRef<HTMLInputElement>(null);
  const [text, setText] = useState("");

  const change = (value: string) => {
    setText(value);
    onChange(value);
  };
  const clear = () => {
    change("");
    if (onClear) onClear();
    else input.current!.focus();
  };
  return (
    <div className={`${styles.field} ${styles[look]}`}>
      {look === "soft" && <Icon name="search" size={20} />}
      <input
        ref={input}
        type="search"
        enterKeyHint="search"
        autoComplete="off"
        spellCheck={false}
        aria-label={tr.search}
        placeholder={placeholder ?? tr.search}
        // biome-ignore lint/a11y/noAutofocus: a page for searching begins with its field
        autoFocus={autoFocus}
        value={text}
        onChange={(event) => change(event.target.value)}
        onKeyDown={(event) => {
          // With this code the key only takes what an input method offers. Phones compose every word, and send another.
          if (event.key !== "Enter" || event.keyCode === 229 || !onSubmit) return;
          // It would also press what gets the focus now.
          event.preventDefault();
          // The phone's keyboard gives way to what was found.
          if (keyboard.getHeight() > 0) input.current!.blur();
          onSubmit(text);
        }}
      />
      {text && <IconButton icon="close" size={20} label={tr.clear} onClick={clear} />}
    </div>
  );
}
