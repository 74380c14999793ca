import { registry } from "../state/holders.ts";
import { ValueCubit } from "../state/value-cubit.ts";

/** Whether advertisements inside pages may be seen. What covers the screen hides them meanwhile. */
export class AdVisibilityCubit extends ValueCubit<boolean> {
  constructor() {
    super(true);
  }
}

/** Hides them until what is shown meanwhile has closed. */
export async function withoutAdvertisements<Result>(show: () => Promise<Result>): Promise<Result> {
  const advertisements = registry.get(AdVisibilityCubit);
  advertisements.update(false);
  try {
    return await show();
  } finally {
    advertisements.update(true);
  }
}
