import { useRef, useState } from "react";
import { useL10n } from "../l10n/l10n.ts";
import { IconButton } from "./icon-button.tsx";
import styles from "./input-search.module.css";

interface InputSearchProps {
  /** Hears of every change of the text, also when it is cleared. */
  onChange: (text: string) => void;
  autoFocus?: boolean;
}

/** The field for what a user searches. */
export function InputSearch({ onChange, autoFocus }: InputSearchProps) {
  const tr = useL10n();
  const input = useRef<HTMLInputElement>(null);
  const [text, setText] = useState("");

  const change = (value: string) => {
    setText(value);
    onChange(value);
  };
  const clear = () => {
    change("");
    input.current!.focus();
  };
  return (
    <div className={styles.field}>
      <input
        ref={input}
        type="search"
        enterKeyHint="search"
        autoComplete="off"
        spellCheck={false}
        aria-label={tr.search}
        placeholder={tr.search}
        // biome-ignore lint/a11y/noAutofocus: a page for searching begins with its field
        autoFocus={autoFocus}
        value={text}
        onChange={(event) => change(event.target.value)}
      />
      {text && <IconButton icon="close" size={20} label={tr.clear} onClick={clear} />}
    </div>
  );
}
