/*
 * Builds five sample documents and writes them into a folder tree with believable modification
 * times. All dates derive from one given day, so the same day gives the same names and times. The
 * documents are all created before the first is written, and whoever asks for the list has to
 * dispose of them.
 */
import { mkdirSync, renameSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { PdfDocument } from "@paperlon/engine";
import { makeAlbumPage } from "./album-page.ts";
import { makeConcertTicket } from "./concert-ticket.ts";
import { makePayslip } from "./payslip.ts";
import { makeRecipe } from "./recipe.ts";
import { makeTenancyAgreement } from "./tenancy-agreement.ts";
import { formatMonth } from "./text.ts";

/** Makes a new folder with what a phone's owner might keep in it. It appears when it is complete. */
export function makeSamples(folder: string, today = new Date()): void {
  const unfinished = `${folder}.new`;
  // Clears what an interrupted run may have left.
  rmSync(unfinished, { recursive: true, force: true });
  for (const [path, modified, document] of listSamples(today)) {
    const file = join(unfinished, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, document.saveSync());
    // Has to follow the write, which sets the time to now.
    utimesSync(file, modified, modified);
    document.dispose();
  }
  renameSync(unfinished, folder);
}

export function listSamples(today: Date): [path: string, modified: Date, document: PdfDocument][] {
  const [year, month, date] = [today.getFullYear(), today.getMonth(), today.getDate()];
  const daysAgo = (days: number, hour: number, minute: number) =>
    new Date(year, month, date - days, hour, minute);
  const signed = daysAgo(400, 17, 42);
  // In January, month -1 becomes December of the year before.
  const paid = new Date(year, month - 1, 27, 9, 5);
  // Counting back to Sunday and adding 20 days always gives a Saturday, 14 to 20 days ahead.
  const concert = new Date(year, month, date + 20 - today.getDay());
  return [
    ["Documents/Tenancy agreement.pdf", signed, makeTenancyAgreement(signed)],
    [`Documents/Payslip ${formatMonth(paid)}.pdf`, paid, makePayslip(paid)],
    ["Documents/Plum cake.pdf", daysAgo(12, 16, 20), makeRecipe()],
    ["Download/Photos from the lake.pdf", daysAgo(3, 20, 14), makeAlbumPage()],
    ["Download/Concert ticket.pdf", daysAgo(1, 18, 31), makeConcertTicket(concert)],
  ];
}
