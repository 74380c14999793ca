import { useEffect, useState } from "react";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { F } from "../flavor.ts";
import { useL10n } from "../l10n/l10n.ts";
import styles from "./splash-screen.module.css";
import { startUp } from "./start-up.ts";

declare module "../navigation/routes.ts" {
  interface Routes {
    SplashRoute: object;
  }
}

/** Most starts are over before there is anything to say. How long that is, in milliseconds. */
const quietTime = 400;

/** Stands there while the application learns what it needs to know. */
export function SplashScreen() {
  useScreenView("SplashScreen");
  const [percent, setPercent] = useState(0);
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    void startUp(setPercent);
    const waiting = setTimeout(() => setSlow(true), quietTime);
    return () => clearTimeout(waiting);
  }, []);
  return isSlow && <Splash percent={percent} />;
}

function Splash({ percent }: { percent: number }) {
  const tr = useL10n();
  return (
    <div className={styles.screen}>
      <div className={styles.name}>
        <img src="/icon.svg" alt="" />
        <h1>{F.title}</h1>
      </div>
      <div className={styles.progress}>
        <p>{tr.loadingSplash(`${percent}`)}</p>
        <div className={styles.bar}>
          <div style={{ width: `${percent}%` }} />
        </div>
        {F.hasAdvertisements && <p className={styles.notice}>{tr.thisActionCanContainAds}</p>}
      </div>
    </div>
  );
}
