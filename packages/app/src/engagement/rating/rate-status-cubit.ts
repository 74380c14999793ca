/*
 * Holds one saved flag, false at first, and accepts only a real boolean when it is read back.
 */
import { SavedCubit } from "../../state/saved-cubit.ts";

/**
 * Names the saved entry and also the key inside its JSON, so values saved under another name are
 * not found.
 */
const name = "RateStatusCubit";

/** Whether the user has rated the application. */
export class RateStatusCubit extends SavedCubit<boolean> {
  constructor() {
    super({
      name,
      initial: false,
      toJson: (isRated) => ({ [name]: isRated }),
      fromJson: (json) => {
        const isRated = (json as Record<string, unknown>)[name];
        return typeof isRated === "boolean" ? isRated : undefined;
      },
    });
  }
}
