const name = "secret";

let entrance: Promise<string> | undefined;

/**
 * Gives the secret that the host wants to see with every request. Fails in a browser that was never
 * opened with the host's address.
 */
export function enter(): Promise<string> {
  entrance ??= findSecret().catch((error) => {
    entrance = undefined;
    throw error;
  });
  return entrance;
}

/** The host's address holds a key for the secret. Later visits, other tabs and workers have it kept. */
async function findSecret(): Promise<string> {
  const address = new URL(location.href);
  const key = address.searchParams.get("key");
  const kept = await useStore("readonly", (store) => store.get(name)).catch(() => undefined);
  for (const pass of [kept, key]) {
    if (!pass) continue;
    const headers = { authorization: `Bearer ${pass}` };
    const answer = await fetch("/session", { method: "POST", headers });
    if (!answer.ok) continue;
    const secret = await answer.text();
    if (pass === key) {
      // Where the browser keeps nothing, this page works all the same.
      await useStore("readwrite", (store) => store.put(secret, name)).catch(() => undefined);
    }
    if (key) {
      address.searchParams.delete("key");
      history.replaceState(history.state, "", address);
    }
    return secret;
  }
  throw new Error("Please open Paperlon with the address that its start printed.");
}

/** Uses the one storage that workers have too. Only pages of this origin can read it. */
function useStore<T>(
  mode: IDBTransactionMode,
  use: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open("paperlon");
    opening.onerror = () => reject(opening.error);
    opening.onupgradeneeded = () => opening.result.createObjectStore(name);
    opening.onsuccess = () => {
      const request = use(opening.result.transaction(name, mode).objectStore(name));
      request.onerror = () => reject(request.error);
      request.onsuccess = () => resolve(request.result);
      opening.result.close();
    };
  });
}
