import { ValueCubit } from "../state/value-cubit.ts";

/** Whether the bars lie over the document. */
export class ToggleUiCubit extends ValueCubit<boolean> {
  constructor() {
    super(true);
  }

  show(): void {
    this.update(true);
  }

  hide(): void {
    this.update(false);
  }

  toggle(): void {
    this.update(!this.state);
  }
}
