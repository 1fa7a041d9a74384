/*
 * Sample texts for the cleaning of notices, as plain data without checks of its own. One list
 * pairs a raw text with its expected wording, the other holds texts that are their own expected
 * result. Many entries of the second are near misses of the first, so a pattern that is widened
 * for one list has to be held against the other.
 */
import { settings } from '@quendal/settings'

/**
 * One fixed id serves the cases in brackets, in a row, in a link's path and inside a quotation.
 * The quotation loses it too, because quotations are set aside only after ids are dealt with.
 */
const UUID = '123e4567-e89b-12d3-a456-42661417400f'
/**
 * Taken from the settings, so that the cases for the product's own pages hold for whatever domain
 * is set. A path there becomes a page name, while the bare domain stays a domain.
 */
const { web, apexDomain } = settings

/** Pairs of a raw text and what a person reads. They run in Node and in the page's engine, whose patterns differ. */
export const CLEANED_TEXTS: readonly (readonly [raw: string, cleaned: string])[] = [
  // Lone identifiers
  [' upload_failed\n', 'Upload failed'],
  ['errors.files.upload_failed', 'Upload failed'],
  // Ids
  ['Failed run 3fa9c21d.', 'Failed run.'],
  ['Task 3fa9c21d was stopped', 'Task was stopped'],
  [`Could not save (id: ${UUID}).`, 'Could not save.'],
  [`Saved (parent record ${UUID}) today`, 'Saved today'],
  [`Missing: ${UUID}, ${UUID}\n${UUID} is next`, 'Missing\nis next'],
  [
    'Customer cus_9s6XKzkNRiz8i3, order 01ARZ3NDEKTSV4RRFFQ69G5FAV and #0123456789abcdef0123 left',
    'Customer, order and left',
  ],
  [`Could not open "Copy of ${UUID} for Ada"`, 'Could not open "Copy of for Ada"'],
  // Links
  ['Read https://www.shop.example/a/b?c=d, then retry.', 'Read shop.example, then retry.'],
  ['Read https://shop.example?ref=1', 'Read shop.example'],
  ['Read https://münchen.example/rathaus/amt or www.例え.テスト/一覧', 'Read münchen.example or 例え.テスト'],
  [
    'Read https://shop.xn--p1ai/list, http://10.0.0.1/list or http://printer/list',
    'Read shop.xn--p1ai, 10.0.0.1 or printer',
  ],
  ['Try `https://shop.example` or “https://shop.example”', 'Try shop.example or “shop.example”'],
  [`Open ${web}/tasks/${UUID}/edit.`, 'Open the Tasks page.'],
  [`Open app.${apexDomain}/billing-settings#plan`, 'Open the Billing settings page'],
  [`Open https://${apexDomain}`, `Open ${apexDomain}`],
  ['Go to /settings/team_members/42 or /x?tab=1!', 'Go to the Team members page or the linked page!'],
  ['It said "see https://shop.example/x"', 'It said "see shop.example"'],
  // The words for a link are final, however many passes the rest takes.
  ['https://docs.firma.example/x', 'docs.firma.example'],
  ['https://my-nice-shop.example', 'my-nice-shop.example'],
  ['www.acme.example', 'acme.example'],
  ['At https://docs.firma.example/x: [see [the list] again]', 'At docs.firma.example: see the list again'],
  // Code names
  ['[Upload] [Retry] Failed', 'Upload, Retry: Failed'],
  ['Set `max_rows` in app.config.limits for [Beta]', 'Set max rows in limits for Beta'],
  [
    'UploadFailedError: maxRetryCount of rate-limit-window',
    'Upload failed error: max retry count of rate limit window',
  ],
  ['Stuck: [a [b [c [deep] c] b] a]', 'Stuck: [a b c deep c b a]'],
  // Plurals
  ['1 new messages, 1 replies and 1 People', '1 new message, 1 reply and 1 Person'],
  ['1 file(s), 3 new file(s), 1,001 row(s); pick item(s)', '1 file, 3 new files, 1,001 rows; pick items'],
  ['Took 2.1 second(s)', 'Took 2.1 seconds'],
  // What is set aside comes back exactly, also from inside other pieces.
  [
    'bad_name in "$& $1 a_b@x.example my_file" and `$\' x_y`',
    'bad name in "$& $1 a_b@x.example my_file" and `$\' x_y`',
  ],
  ['forged \uE0000\uE001 marker_here "kept"', 'forged 0 marker here "kept"'],
]

/**
 * Each entry sits just outside a rule. "my_report.pdf" is kept by its extension, "user ada_l" by
 * the word before it, and "image/svg_xml" as a media type. In the last entry "of" parts the 1 from
 * its noun, "page" makes it a label, and in "21", "0.1" and "Q1" the character before the 1 rules
 * it out. Blanks at the ends count as well.
 */
export const UNTOUCHED_TEXTS: readonly string[] = [
  '',
  '  Saved \uE000 it.  ',
  'RATE_LIMIT',
  'my_report.pdf',
  'Run abcdef12 and task 3FA9C21D go on',
  'Look in /home/ada/notes, and/or /settings',
  '```\nhttps://x.example/a_b\n```',
  '| https://x.example | a_b |',
  '⟦sealed:https://x.example/a_b⟧',
  '[Docs](https://x.example/a_b)',
  'Mail first_last@x.example, @ada_l or user ada_l about image/svg_xml',
  'An out-of-date iPhone on mail.shop.com',
  '1 of files, page 1 files, 21 files, 0.1 seconds, Q1 results',
]
