const database = "paperlon";
const name = "secret";

let key: CryptoKey | undefined;
let entrance: Promise<string> | undefined;

/** This browser was never opened with the host's full address. */
export class NoKeyError extends Error {
  override readonly name = "NoKeyError";
}

/**
 * Gives what the host wants to see with every request: a text of its own, signed with this browser's
 * key. Fails with a `NoKeyError` where there is none.
 */
export function enter(): Promise<string> {
  entrance ??= sign().catch((error) => {
    entrance = undefined;
    throw error;
  });
  return entrance;
}

/** Forgets an entrance that was refused. Every start of the host closes those before. */
export function leave(refused: Promise<string>): void {
  if (entrance === refused) entrance = undefined;
}

async function sign(): Promise<string> {
  // Another tab may have got a newer key. One that fits isn't written again: in Safari that can wait
  // for ever for a page that was left.
  const pass =
    (await prove(key)) ?? (await prove(await readKey())) ?? (await prove(await fetchKey()));
  // Whoever reloads the page before needs the address as it was.
  const address = new URL(location.href);
  if (address.searchParams.has("key")) {
    address.searchParams.delete("key");
    history.replaceState(history.state, "", address);
  }
  if (pass) return pass;
  throw new NoKeyError("The host doesn't know this browser.");
}

/** Gives the host's text signed with a key, if that fits. */
async function prove(known: CryptoKey | undefined): Promise<string | undefined> {
  if (!known) return;
  const text = await (await ask("GET")).arrayBuffer();
  // Another program that had this port may have left a key that signs nothing.
  const signature = await crypto.subtle.sign("HMAC", known, text).catch(() => undefined);
  if (!signature) return;
  const pass = btoa(String.fromCharCode(...new Uint8Array(signature)));
  if (!(await ask("GET", pass, "/check")).ok) return;
  key = known;
  return pass;
}

/**
 * The address that the host printed lets a browser have a key. Later visits, other tabs and workers
 * find it kept.
 */
async function fetchKey(): Promise<CryptoKey | undefined> {
  const pass = new URL(location.href).searchParams.get("key");
  if (!pass) return;
  const answer = await ask("POST", pass);
  if (!answer.ok) return;
  const algorithm = { name: "HMAC", hash: "SHA-256" };
  const data = await answer.arrayBuffer();
  // Whatever gets hold of the page later can use the key there, but not take it away.
  const fresh = await crypto.subtle.importKey("raw", data, algorithm, false, ["sign"]);
  const keep = () => useStore("readwrite", (store) => store.put(fresh, name));
  await keep()
    .catch(() => {
      // Another program has left a database of its own. Workers would find no key there.
      indexedDB.deleteDatabase(database);
      return keep();
    })
    // Where the browser keeps nothing, this page works all the same.
    .catch(() => undefined);
  return fresh;
}

async function readKey(): Promise<CryptoKey | undefined> {
  const kept = await useStore("readonly", (store) => store.get(name)).catch(() => undefined);
  return kept instanceof CryptoKey ? kept : undefined;
}

function ask(method: string, pass = "", path = ""): Promise<Response> {
  const headers = pass ? { authorization: `Bearer ${pass}` } : undefined;
  return fetch(`/session${path}`, { method, headers });
}

/** Uses the one storage that workers have too. Only pages of this origin can read it. */
function useStore<T>(
  mode: IDBTransactionMode,
  use: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(database);
    opening.onerror = () => reject(opening.error);
    opening.onupgradeneeded = () => opening.result.createObjectStore(name);
    opening.onsuccess = () => {
      try {
        const request = use(opening.result.transaction(name, mode).objectStore(name));
        request.onerror = () => reject(request.error);
        request.onsuccess = () => resolve(request.result);
      } catch (error) {
        // Another program's database has no such store.
        reject(error);
      }
      opening.result.close();
    };
  });
}
