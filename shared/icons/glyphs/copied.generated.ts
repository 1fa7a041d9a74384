// Written by `npm run generate`; change the generator, not this file.
/*! Drawings from lucide-react.

ISC License

Copyright (c) 2026 Lucide Icons and Contributors

Permission to use, copy, modify, and/or distribute this software for any
purpose with or without fee is hereby granted, provided that the above
copyright notice and this permission notice appear in all copies.

THE SOFTWARE IS PROVIDED "AS IS" AND THE AUTHOR DISCLAIMS ALL WARRANTIES
WITH REGARD TO THIS SOFTWARE INCLUDING ALL IMPLIED WARRANTIES OF
MERCHANTABILITY AND FITNESS. IN NO EVENT SHALL THE AUTHOR BE LIABLE FOR
ANY SPECIAL, DIRECT, INDIRECT, OR CONSEQUENTIAL DAMAGES OR ANY DAMAGES
WHATSOEVER RESULTING FROM LOSS OF USE, DATA OR PROFITS, WHETHER IN AN
ACTION OF CONTRACT, NEGLIGENCE OR OTHER TORTIOUS ACTION, ARISING OUT OF
OR IN CONNECTION WITH THE USE OR PERFORMANCE OF THIS SOFTWARE.

---

The following Lucide icons are derived from the Feather project:

airplay, alert-circle, alert-octagon, alert-triangle, aperture, arrow-down-circle, arrow-down-left, arrow-down-right, arrow-down, arrow-left-circle, arrow-left, arrow-right-circle, arrow-right, arrow-up-circle, arrow-up-left, arrow-up-right, arrow-up, at-sign, calendar, cast, check, chevron-down, chevron-left, chevron-right, chevron-up, chevrons-down, chevrons-left, chevrons-right, chevrons-up, circle, clipboard, clock, code, columns, command, compass, corner-down-left, corner-down-right, corner-left-down, corner-left-up, corner-right-down, corner-right-up, corner-up-left, corner-up-right, crosshair, database, divide-circle, divide-square, dollar-sign, download, external-link, feather, frown, hash, headphones, help-circle, info, italic, key, layout, life-buoy, link-2, link, loader, lock, log-in, log-out, maximize, meh, minimize, minimize-2, minus-circle, minus-square, minus, monitor, moon, more-horizontal, more-vertical, move, music, navigation-2, navigation, octagon, pause-circle, percent, plus-circle, plus-square, plus, power, radio, rss, search, server, share, shopping-bag, sidebar, smartphone, smile, square, table-2, tablet, target, terminal, trash-2, trash, triangle, tv, type, upload, x-circle, x-octagon, x-square, x, zoom-in, zoom-out

The MIT License (MIT) (for the icons listed above)

Copyright (c) 2013-present Cole Bemis

Permission is hereby granted, free of charge, to any person obtaining a copy
of this software and associated documentation files (the "Software"), to deal
in the Software without restriction, including without limitation the rights
to use, copy, modify, merge, publish, distribute, sublicense, and/or sell
copies of the Software, and to permit persons to whom the Software is
furnished to do so, subject to the following conditions:

The above copyright notice and this permission notice shall be included in all
copies or substantial portions of the Software.

THE SOFTWARE IS PROVIDED "AS IS", WITHOUT WARRANTY OF ANY KIND, EXPRESS OR
IMPLIED, INCLUDING BUT NOT LIMITED TO THE WARRANTIES OF MERCHANTABILITY,
FITNESS FOR A PARTICULAR PURPOSE AND NONINFRINGEMENT. IN NO EVENT SHALL THE
AUTHORS OR COPYRIGHT HOLDERS BE LIABLE FOR ANY CLAIM, DAMAGES OR OTHER
LIABILITY, WHETHER IN AN ACTION OF CONTRACT, TORT OR OTHERWISE, ARISING FROM,
OUT OF OR IN CONNECTION WITH THE SOFTWARE OR THE USE OR OTHER DEALINGS IN THE
SOFTWARE.
*/
import { createGlyph } from './create-glyph'

/**
 * The pure mark lets a bundler drop the call when nobody imports the glyph. The window spans x 2
 * to 22 and y 4 to 20; the rule at y 8 cuts off a title bar, which the two short strokes at x 14
 * and 18 divide.
 */
export const AppWindowGlyph = /* @__PURE__ */ createGlyph('app-window', [["rect",{"x":"2","y":"4","width":"20","height":"16","rx":"2"}],["path",{"d":"M14 4v4"}],["path",{"d":"M18 4v4"}],["path",{"d":"M2 8h20"}]])
/**
 * The lid covers y 3 to 8. The body path starts and ends on y 8 without closing, since the lid's
 * lower edge already draws that side.
 */
export const ArchiveGlyph = /* @__PURE__ */ createGlyph('archive', [["rect",{"width":"20","height":"5","x":"2","y":"3","rx":"1"}],["path",{"d":"M4 8v11a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V8"}],["path",{"d":"M10 12h4"}]])
/**
 * In path data a capital letter takes absolute coordinates and a small one offsets from the
 * current point. The head runs (19,12), (12,19), (5,12), so its tip is the point where the shaft
 * ends: 5 + 14 = 19.
 */
export const ArrowDownGlyph = /* @__PURE__ */ createGlyph('arrow-down', [["path",{"d":"M12 5v14"}],["path",{"d":"m19 12-7 7-7-7"}]])
export const ArrowLeftGlyph = /* @__PURE__ */ createGlyph('arrow-left', [["path",{"d":"m12 19-7-7 7-7"}],["path",{"d":"M19 12H5"}]])
export const ArrowRightGlyph = /* @__PURE__ */ createGlyph('arrow-right', [["path",{"d":"M5 12h14"}],["path",{"d":"m12 5 7 7-7 7"}]])
export const ArrowUpGlyph = /* @__PURE__ */ createGlyph('arrow-up', [["path",{"d":"m5 12 7-7 7 7"}],["path",{"d":"M12 19V5"}]])
/**
 * The corner of the head is (7 + 10, 7) = (17,7), which is also where the diagonal from (7,17)
 * ends.
 */
export const ArrowUpRightGlyph = /* @__PURE__ */ createGlyph('arrow-up-right', [["path",{"d":"M7 7h10v10"}],["path",{"d":"M7 17 17 7"}]])
export const BadgeCheckGlyph = /* @__PURE__ */ createGlyph('badge-check', [["path",{"d":"M3.85 8.62a4 4 0 0 1 4.78-4.77 4 4 0 0 1 6.74 0 4 4 0 0 1 4.78 4.78 4 4 0 0 1 0 6.74 4 4 0 0 1-4.77 4.78 4 4 0 0 1-6.75 0 4 4 0 0 1-4.78-4.77 4 4 0 0 1 0-6.76"}],["path",{"d":"m16 9-5.5 5.5L8 12"}]])
/**
 * The outline is cut in two so that the slash reads clearly. One piece begins at (17,17) and ends
 * at (6.258,6.258); both points have equal x and y, so they lie on the slash from (2,2) to
 * (22,22).
 */
export const BellOffGlyph = /* @__PURE__ */ createGlyph('bell-off', [["path",{"d":"M10.268 21a2 2 0 0 0 3.464 0"}],["path",{"d":"M17 17H4a1 1 0 0 1-.74-1.673C4.59 13.956 6 12.499 6 8a6 6 0 0 1 .258-1.742"}],["path",{"d":"m2 2 20 20"}],["path",{"d":"M8.668 3.01A6 6 0 0 1 18 8c0 2.687.77 4.653 1.707 6.05"}]])
/**
 * The spine at x 12 runs from 5 to 21, the same two heights at which the page outline crosses the
 * middle.
 */
export const BookOpenGlyph = /* @__PURE__ */ createGlyph('book-open', [["path",{"d":"M12 5v16"}],["path",{"d":"M20.001 19A2 2 0 0 0 22 17V5a2 2 0 0 0-1.999-2L16 3.002A5 5 0 0 0 12 5a5 5 0 0 0-4-2H4a2 2 0 0 0-2 2v12a2 2 0 0 0 1.999 2H8a5 5 0 0 1 4 2 5 5 0 0 1 4-2z"}]])
/**
 * The last arc asks for radius 1 but has to span 5 units, from y 22 to y 17. SVG enlarges a radius
 * that is too small to reach, so it is drawn as a half circle of radius 2.5.
 */
export const BookTextGlyph = /* @__PURE__ */ createGlyph('book-text', [["path",{"d":"M4 19.5v-15A2.5 2.5 0 0 1 6.5 2H19a1 1 0 0 1 1 1v18a1 1 0 0 1-1 1H6.5a1 1 0 0 1 0-5H20"}],["path",{"d":"M8 11h8"}],["path",{"d":"M8 7h6"}]])
/**
 * The notch is symmetric about x 12: its small arc joins x 12.992 and x 11.008, which add up to
 * 24. Move one side and the other has to follow.
 */
export const BookmarkGlyph = /* @__PURE__ */ createGlyph('bookmark', [["path",{"d":"M17 3a2 2 0 0 1 2 2v15a1 1 0 0 1-1.496.868l-4.512-2.578a2 2 0 0 0-1.984 0l-4.512 2.578A1 1 0 0 1 5 20V5a2 2 0 0 1 2-2z"}]])
/**
 * Three cubes that share the corner (12,13.5): the first outline passes through it, the second
 * starts there and the third reaches it by 'l5 3' from (7,10.5). Shifting one cube alone would
 * open a gap.
 */
export const BoxesGlyph = /* @__PURE__ */ createGlyph('boxes', [["path",{"d":"M2.97 12.92A2 2 0 0 0 2 14.63v3.24a2 2 0 0 0 .97 1.71l3 1.8a2 2 0 0 0 2.06 0L12 19v-5.5l-5-3z"}],["path",{"d":"m7 16.5-4.74-2.85"}],["path",{"d":"m7 16.5 5-3"}],["path",{"d":"M7 16.5v5.17"}],["path",{"d":"M12 13.5V19l3.97 2.38a2 2 0 0 0 2.06 0l3-1.8a2 2 0 0 0 .97-1.71v-3.24a2 2 0 0 0-.97-1.71L17 10.5z"}],["path",{"d":"m17 16.5-5-3"}],["path",{"d":"m17 16.5 4.74-2.85"}],["path",{"d":"M17 16.5v5.17"}],["path",{"d":"M7.97 4.42A2 2 0 0 0 7 6.13v4.37l5 3 5-3V6.13a2 2 0 0 0-.97-1.71l-3-1.8a2 2 0 0 0-2.06 0z"}],["path",{"d":"M12 8 7.26 5.15"}],["path",{"d":"m12 8 4.74-2.85"}],["path",{"d":"M12 13.5V8"}]])
/**
 * Numbers are packed without separators: 'c0 1.1.9 2 2 2' reads as 0, 1.1, 0.9, 2, 2, 2. The right
 * brace is the left one turned by half a turn about (12,12), so (8,3) becomes (16,21).
 */
export const BracesGlyph = /* @__PURE__ */ createGlyph('braces', [["path",{"d":"M8 3H7a2 2 0 0 0-2 2v5a2 2 0 0 1-2 2 2 2 0 0 1 2 2v5c0 1.1.9 2 2 2h1"}],["path",{"d":"M16 21h1a2 2 0 0 0 2-2v-5c0-1.1.9-2 2-2a2 2 0 0 1-2-2V5a2 2 0 0 0-2-2h-1"}]])
export const BrainGlyph = /* @__PURE__ */ createGlyph('brain', [["path",{"d":"M12 18V5"}],["path",{"d":"M15 13a4.17 4.17 0 0 1-3-4 4.17 4.17 0 0 1-3 4"}],["path",{"d":"M17.707 6.294A3 3 0 1 0 12 5a3 3 0 1 0-5.707 1.294"}],["path",{"d":"M17.996 5.125a4 4 0 0 1 2.526 5.77"}],["path",{"d":"M18 18a4 4 0 0 0 2-7.465"}],["path",{"d":"M19.967 17.482a4 4 0 1 1-7.967.517 4 4 0 1 1-7.967-.517"}],["path",{"d":"M6 18a4 4 0 0 1-2-7.465"}],["path",{"d":"M6.004 5.125a4 4 0 0 0-2.526 5.77"}]])
/**
 * The keys stand at x 8, 12 and 16 and y 10, 14 and 18. Each 'h.01' is a line too short to see by
 * itself; it shows as a dot through its round stroke ends. The line from (16,14) to (16,18)
 * replaces two dots with one tall key.
 */
export const CalculatorGlyph = /* @__PURE__ */ createGlyph('calculator', [["rect",{"width":"16","height":"20","x":"4","y":"2","rx":"2"}],["line",{"x1":"8","x2":"16","y1":"6","y2":"6"}],["line",{"x1":"16","x2":"16","y1":"14","y2":"18"}],["path",{"d":"M16 10h.01"}],["path",{"d":"M12 10h.01"}],["path",{"d":"M8 10h.01"}],["path",{"d":"M12 14h.01"}],["path",{"d":"M8 14h.01"}],["path",{"d":"M12 18h.01"}],["path",{"d":"M8 18h.01"}]])
/**
 * The rings run from y 2 to 5 and so cross the top edge of the frame at y 3; the rule at y 9 sets
 * off the header.
 */
export const CalendarGlyph = /* @__PURE__ */ createGlyph('calendar', [["path",{"d":"M8 2v3"}],["path",{"d":"M16 2v3"}],["rect",{"x":"3","y":"3","width":"18","height":"18","rx":"2"}],["path",{"d":"M3 9h18"}]])
/**
 * The first four elements repeat those of CalendarGlyph, so a change to the frame belongs in both.
 * Days are added as dots at x 8, 12 and 16, in rows 13 and 17.
 */
export const CalendarDaysGlyph = /* @__PURE__ */ createGlyph('calendar-days', [["path",{"d":"M8 2v3"}],["path",{"d":"M16 2v3"}],["rect",{"x":"3","y":"3","width":"18","height":"18","rx":"2"}],["path",{"d":"M3 9h18"}],["path",{"d":"M8 13h.01"}],["path",{"d":"M12 13h.01"}],["path",{"d":"M16 13h.01"}],["path",{"d":"M8 17h.01"}],["path",{"d":"M12 17h.01"}],["path",{"d":"M16 17h.01"}]])
/**
 * SVG's y grows downwards, so a bar is taller the smaller its upper y. All three stand on y 17 and
 * measure 8, 12 and 3 units, from right to left.
 */
export const ChartColumnGlyph = /* @__PURE__ */ createGlyph('chart-column', [["path",{"d":"M3 3v16a2 2 0 0 0 2 2h16"}],["path",{"d":"M18 17V9"}],["path",{"d":"M13 17V5"}],["path",{"d":"M8 17v-3"}]])
/**
 * The stroke passes (20,6), (9,17) and (4,12): the long arm is 11 units across and the short one
 * 5.
 */
export const CheckGlyph = /* @__PURE__ */ createGlyph('check', [["path",{"d":"M20 6 9 17l-5-5"}]])
/**
 * Passes (6,9), (12,15) and (18,9), a box of 12 by 6 centred on (12,12). The left, right and up
 * chevrons use the same box turned, so swapping one for another does not shift the middle.
 */
export const ChevronDownGlyph = /* @__PURE__ */ createGlyph('chevron-down', [["path",{"d":"m6 9 6 6 6-6"}]])
export const ChevronLeftGlyph = /* @__PURE__ */ createGlyph('chevron-left', [["path",{"d":"m15 18-6-6 6-6"}]])
export const ChevronRightGlyph = /* @__PURE__ */ createGlyph('chevron-right', [["path",{"d":"m9 18 6-6-6-6"}]])
export const ChevronUpGlyph = /* @__PURE__ */ createGlyph('chevron-up', [["path",{"d":"m18 15-6-6-6 6"}]])
/**
 * The second chevron is the first moved down by 7, from y 6 to y 13; together they fill y 6 to 18,
 * centred on 12.
 */
export const ChevronsDownGlyph = /* @__PURE__ */ createGlyph('chevrons-down', [["path",{"d":"m7 6 5 5 5-5"}],["path",{"d":"m7 13 5 5 5-5"}]])
/**
 * ChevronsDownGlyph mirrored at y 12: the tips at 11 and 18 become 13 and 6.
 */
export const ChevronsUpGlyph = /* @__PURE__ */ createGlyph('chevrons-up', [["path",{"d":"m17 11-5-5-5 5"}],["path",{"d":"m17 18-5-5-5 5"}]])
/**
 * The second line goes from x 12 to 12.01, which leaves just the dot of the exclamation mark at y
 * 16. It is not a mistake to be rounded away: a line of no length may be drawn differently.
 */
export const CircleAlertGlyph = /* @__PURE__ */ createGlyph('circle-alert', [["circle",{"cx":"12","cy":"12","r":"10"}],["line",{"x1":"12","x2":"12","y1":"8","y2":"12"}],["line",{"x1":"12","x2":"12.01","y1":"16","y2":"16"}]])
/**
 * The hook is an elliptical arc with radii 3 and 2.5, from (9,9.5) to (15,9.5), then a curve down
 * to (12,13). The dot follows at y 17.
 */
export const CircleQuestionMarkGlyph = /* @__PURE__ */ createGlyph('circle-question-mark', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"M9 9.5a3 2.5 0 0 1 6 0c0 2-2 2-3 3.5"}],["path",{"d":"M12 17h.01"}]])
export const CircleXGlyph = /* @__PURE__ */ createGlyph('circle-x', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"m15 9-6 6"}],["path",{"d":"m9 9 6 6"}]])
/**
 * The board's outline starts at (16,4) and ends at (8,4), the two sides of the clip, so that no
 * line runs behind it.
 */
export const ClipboardCheckGlyph = /* @__PURE__ */ createGlyph('clipboard-check', [["rect",{"width":"8","height":"4","x":"8","y":"2","rx":"1","ry":"1"}],["path",{"d":"M16 4h2a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2h2"}],["path",{"d":"m9 14 2 2 4-4"}]])
/**
 * Board and clip are the same as in ClipboardCheckGlyph. Each of the two rows, y 11 and 16, has a
 * dot at x 8 and a line from 12 to 16.
 */
export const ClipboardListGlyph = /* @__PURE__ */ createGlyph('clipboard-list', [["rect",{"width":"8","height":"4","x":"8","y":"2","rx":"1","ry":"1"}],["path",{"d":"M16 4h2a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2h2"}],["path",{"d":"M12 11h4"}],["path",{"d":"M12 16h4"}],["path",{"d":"M8 11h.01"}],["path",{"d":"M8 16h.01"}]])
/**
 * One path draws both hands, with the joint at the centre: from (12,6) down to (12,12), then on to
 * (16,14).
 */
export const ClockGlyph = /* @__PURE__ */ createGlyph('clock', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"M12 6v6l4 2"}]])
export const CodeGlyph = /* @__PURE__ */ createGlyph('code', [["path",{"d":"m16 18 6-6-6-6"}],["path",{"d":"m8 6-6 6 6 6"}]])
/**
 * The brackets are 4 units wide where those of CodeGlyph are 6, which leaves room for the slash
 * from (14.5,4) to (9.5,20).
 */
export const CodeXmlGlyph = /* @__PURE__ */ createGlyph('code-xml', [["path",{"d":"m18 16 4-4-4-4"}],["path",{"d":"m6 8-4 4 4 4"}],["path",{"d":"m14.5 4-5 16"}]])
/**
 * Cup and handle are one path. After the rim it runs on to (18,8), bends round to (18,16) and
 * returns to the cup's side at x 17.
 */
export const CoffeeGlyph = /* @__PURE__ */ createGlyph('coffee', [["path",{"d":"M10 2v2"}],["path",{"d":"M14 2v2"}],["path",{"d":"M16 8a1 1 0 0 1 1 1v8a4 4 0 0 1-4 4H7a4 4 0 0 1-4-4V9a1 1 0 0 1 1-1h14a4 4 0 1 1 0 8h-1"}],["path",{"d":"M6 2v2"}]])
/**
 * The front sheet covers 8 to 22 both ways. The rear one, 2 to 16, is drawn from (4,16) round to
 * (16,4) only, because the rest would lie under the front sheet; neither shape has to be filled to
 * hide it.
 */
export const CopyGlyph = /* @__PURE__ */ createGlyph('copy', [["rect",{"width":"14","height":"14","x":"8","y":"8","rx":"2","ry":"2"}],["path",{"d":"M4 16c-1.1 0-2-.9-2-2V4c0-1.1.9-2 2-2h10c1.1 0 2 .9 2 2"}]])
export const CornerDownLeftGlyph = /* @__PURE__ */ createGlyph('corner-down-left', [["path",{"d":"M20 4v7a4 4 0 0 1-4 4H4"}],["path",{"d":"m9 10-5 5 5 5"}]])
/**
 * The arrow's tip (12,15) is where its shaft begins. UploadGlyph has the identical tray path, so
 * the two should be changed together.
 */
export const DownloadGlyph = /* @__PURE__ */ createGlyph('download', [["path",{"d":"M12 15V3"}],["path",{"d":"M21 15v4a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2v-4"}],["path",{"d":"m7 10 5 5 5-5"}]])
/**
 * Dots of radius 1 at x 5, 12 and 19, even steps of 7. The list starts with the middle one, so the
 * order in the data is not the order on screen.
 */
export const EllipsisGlyph = /* @__PURE__ */ createGlyph('ellipsis', [["circle",{"cx":"12","cy":"12","r":"1"}],["circle",{"cx":"19","cy":"12","r":"1"}],["circle",{"cx":"5","cy":"12","r":"1"}]])
/**
 * The box stops at (11,6) and starts again at (18,13), which leaves its upper right corner open
 * for the arrow that ends at (21,3).
 */
export const ExternalLinkGlyph = /* @__PURE__ */ createGlyph('external-link', [["path",{"d":"M15 3h6v6"}],["path",{"d":"M10 14 21 3"}],["path",{"d":"M18 13v6a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2h6"}]])
/**
 * The lids reach from x 2.062 to 21.938, symmetric about 12, and the small arcs of radius 1 round
 * off the two corners.
 */
export const EyeGlyph = /* @__PURE__ */ createGlyph('eye', [["path",{"d":"M2.062 12.348a1 1 0 0 1 0-.696 10.75 10.75 0 0 1 19.876 0 1 1 0 0 1 0 .696 10.75 10.75 0 0 1-19.876 0"}],["circle",{"cx":"12","cy":"12","r":"3"}]])
/**
 * The sheet's cut corner and the fold line meet at (14,2) and (20,8). FileCodeGlyph and
 * FileTextGlyph begin with these same two paths, so an edit to the sheet has to be made three
 * times.
 */
export const FileGlyph = /* @__PURE__ */ createGlyph('file', [["path",{"d":"M6 22a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h8a2.4 2.4 0 0 1 1.704.706l3.588 3.588A2.4 2.4 0 0 1 20 8v12a2 2 0 0 1-2 2z"}],["path",{"d":"M14 2v5a1 1 0 0 0 1 1h5"}]])
export const FileCodeGlyph = /* @__PURE__ */ createGlyph('file-code', [["path",{"d":"M6 22a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h8a2.4 2.4 0 0 1 1.704.706l3.588 3.588A2.4 2.4 0 0 1 20 8v12a2 2 0 0 1-2 2z"}],["path",{"d":"M14 2v5a1 1 0 0 0 1 1h5"}],["path",{"d":"M10 12.5 8 15l2 2.5"}],["path",{"d":"m14 12.5 2 2.5-2 2.5"}]])
/**
 * The first text line is only 2 units long, from x 10 to 8, and so stays clear of the fold that
 * begins at x 14; the other two go on to x 16.
 */
export const FileTextGlyph = /* @__PURE__ */ createGlyph('file-text', [["path",{"d":"M6 22a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h8a2.4 2.4 0 0 1 1.704.706l3.588 3.588A2.4 2.4 0 0 1 20 8v12a2 2 0 0 1-2 2z"}],["path",{"d":"M14 2v5a1 1 0 0 0 1 1h5"}],["path",{"d":"M10 9H8"}],["path",{"d":"M16 13H8"}],["path",{"d":"M16 17H8"}]])
/**
 * Pole and cloth are one open path. It starts at the pole's foot (4,22) and comes back to the pole
 * at (4,15.528), so no separate line closes the cloth.
 */
export const FlagGlyph = /* @__PURE__ */ createGlyph('flag', [["path",{"d":"M4 22V4a1 1 0 0 1 .4-.8A6 6 0 0 1 8 2c3 0 5 2 7.333 2q2 0 3.067-.8A1 1 0 0 1 20 4v10a1 1 0 0 1-.4.8A6 6 0 0 1 16 16c-3 0-5-2-8-2a6 6 0 0 0-4 1.528"}]])
/**
 * The arrows point inwards, with tips at (12,8) and (12,16). The dashes on y 12 are 2 units long
 * with gaps of 4. UnfoldVerticalGlyph keeps the dashes and turns the arrows outwards.
 */
export const FoldVerticalGlyph = /* @__PURE__ */ createGlyph('fold-vertical', [["path",{"d":"M10 12H8"}],["path",{"d":"M12 22v-6"}],["path",{"d":"M12 8V2"}],["path",{"d":"m15 19-3-3-3 3"}],["path",{"d":"m15 5-3 3-3-3"}],["path",{"d":"M16 12h-2"}],["path",{"d":"M22 12h-2"}],["path",{"d":"M4 12H2"}]])
/**
 * The widths grow by 4 at each step towards the front, 10, 14 and 18, and each piece is centred on
 * x 12.
 */
export const GalleryVerticalEndGlyph = /* @__PURE__ */ createGlyph('gallery-vertical-end', [["path",{"d":"M7 2h10"}],["path",{"d":"M5 6h14"}],["rect",{"width":"18","height":"12","x":"3","y":"10","rx":"2"}]])
/**
 * The curve starts at (15,6), the left edge of the circle at x 18 with radius 3, and reaches
 * (6,15), the top of the other circle. If a radius changes, these ends must move with it.
 */
export const GitBranchGlyph = /* @__PURE__ */ createGlyph('git-branch', [["path",{"d":"M15 6a9 9 0 0 0-9 9V3"}],["circle",{"cx":"18","cy":"6","r":"3"}],["circle",{"cx":"6","cy":"18","r":"3"}]])
/**
 * Turned by half a turn about (12,12) the drawing falls on itself: (5,6) goes to (19,18), and each
 * connector ends at the rim of a circle, as at (19,15).
 */
export const GitCompareArrowsGlyph = /* @__PURE__ */ createGlyph('git-compare-arrows', [["circle",{"cx":"5","cy":"6","r":"3"}],["path",{"d":"M12 6h5a2 2 0 0 1 2 2v7"}],["path",{"d":"m15 9-3-3 3-3"}],["circle",{"cx":"19","cy":"18","r":"3"}],["path",{"d":"M12 18H7a2 2 0 0 1-2-2V9"}],["path",{"d":"m9 15 3 3-3 3"}]])
/**
 * The meridian is two arcs of radius 14.5 between (12,2) and (12,22). Each bulges by 14.5 −
 * √(14.5² − 10²) = 14.5 − 10.5 = 4, so the inner oval spans x 8 to 16.
 */
export const GlobeGlyph = /* @__PURE__ */ createGlyph('globe', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"M12 2a14.5 14.5 0 0 0 0 20 14.5 14.5 0 0 0 0-20"}],["path",{"d":"M2 12h20"}]])
export const GripVerticalGlyph = /* @__PURE__ */ createGlyph('grip-vertical', [["circle",{"cx":"9","cy":"12","r":"1"}],["circle",{"cx":"9","cy":"5","r":"1"}],["circle",{"cx":"9","cy":"19","r":"1"}],["circle",{"cx":"15","cy":"12","r":"1"}],["circle",{"cx":"15","cy":"5","r":"1"}],["circle",{"cx":"15","cy":"19","r":"1"}]])
/**
 * The uprights lean: both move 2 units to the left between y 3 and y 21, while the two bars stay
 * level.
 */
export const HashGlyph = /* @__PURE__ */ createGlyph('hash', [["line",{"x1":"4","x2":"20","y1":"9","y2":"9"}],["line",{"x1":"4","x2":"20","y1":"15","y2":"15"}],["line",{"x1":"10","x2":"8","y1":"3","y2":"21"}],["line",{"x1":"16","x2":"14","y1":"3","y2":"21"}]])
export const ImageGlyph = /* @__PURE__ */ createGlyph('image', [["rect",{"width":"18","height":"18","x":"3","y":"3","rx":"2","ry":"2"}],["circle",{"cx":"9","cy":"9","r":"2"}],["path",{"d":"m21 15-3.086-3.086a2 2 0 0 0-2.828 0L6 21"}]])
/**
 * The cut ends lie on the slash: the frame breaks at (3.59,3.59) and (20.41,20.41), the small
 * circle at (10.41,10.41) and (7.58,7.58), and the slope starts at (13.5,13.5). Points off that
 * diagonal would leave stubs beside the slash.
 */
export const ImageOffGlyph = /* @__PURE__ */ createGlyph('image-off', [["line",{"x1":"2","x2":"22","y1":"2","y2":"22"}],["path",{"d":"M10.41 10.41a2 2 0 1 1-2.83-2.83"}],["line",{"x1":"13.5","x2":"6","y1":"13.5","y2":"21"}],["line",{"x1":"18","x2":"21","y1":"12","y2":"15"}],["path",{"d":"M3.59 3.59A2 2 0 0 0 3 5v14a2 2 0 0 0 2 2h14c.55 0 1.052-.22 1.41-.59"}],["path",{"d":"M21 15V5a2 2 0 0 0-2-2H9"}]])
/**
 * The polyline is the tray's lip: level at y 12, with a dip to y 15 between x 10 and 14. It ends
 * at (2,12), where the path passes as well.
 */
export const InboxGlyph = /* @__PURE__ */ createGlyph('inbox', [["polyline",{"points":"22 12 16 12 14 15 10 15 8 12 2 12"}],["path",{"d":"M5.45 5.11 2 12v6a2 2 0 0 0 2 2h16a2 2 0 0 0 2-2v-6l-3.45-6.89A2 2 0 0 0 16.76 4H7.24a2 2 0 0 0-1.79 1.11"}]])
/**
 * CircleAlertGlyph upside down: the stem covers y 12 to 16 and the dot sits at y 8.
 */
export const InfoGlyph = /* @__PURE__ */ createGlyph('info', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"M12 16v-4"}],["path",{"d":"M12 8h.01"}]])
/**
 * Three columns hang from y 3 with lengths 14, 8 and 18.
 */
export const KanbanGlyph = /* @__PURE__ */ createGlyph('kanban', [["path",{"d":"M5 3v14"}],["path",{"d":"M12 3v8"}],["path",{"d":"M19 3v18"}]])
/**
 * Only the top sheet is a closed shape; of the two below, just the front edges are drawn. The
 * third path is the second moved down by 5. It ends in an absolute arc, so such a move has to
 * change both the start and the final point, 12 to 17.
 */
export const LayersGlyph = /* @__PURE__ */ createGlyph('layers', [["path",{"d":"M12.83 2.18a2 2 0 0 0-1.66 0L2.6 6.08a1 1 0 0 0 0 1.83l8.58 3.91a2 2 0 0 0 1.66 0l8.58-3.9a1 1 0 0 0 0-1.83z"}],["path",{"d":"M2 12a1 1 0 0 0 .58.91l8.6 3.91a2 2 0 0 0 1.65 0l8.58-3.9A1 1 0 0 0 22 12"}],["path",{"d":"M2 17a1 1 0 0 0 .58.91l8.6 3.91a2 2 0 0 0 1.65 0l8.58-3.9A1 1 0 0 0 22 17"}]])
/**
 * Both columns keep a gap of 4: on the left the tiles cover y 3 to 12 and 16 to 21, on the right 3
 * to 8 and 12 to 21. The columns themselves are also 4 apart, x 10 to 14.
 */
export const LayoutDashboardGlyph = /* @__PURE__ */ createGlyph('layout-dashboard', [["rect",{"width":"7","height":"9","x":"3","y":"3","rx":"1"}],["rect",{"width":"7","height":"5","x":"14","y":"3","rx":"1"}],["rect",{"width":"7","height":"9","x":"14","y":"12","rx":"1"}],["rect",{"width":"7","height":"5","x":"3","y":"16","rx":"1"}]])
export const LayoutGridGlyph = /* @__PURE__ */ createGlyph('layout-grid', [["rect",{"width":"7","height":"7","x":"3","y":"3","rx":"1"}],["rect",{"width":"7","height":"7","x":"14","y":"3","rx":"1"}],["rect",{"width":"7","height":"7","x":"14","y":"14","rx":"1"}],["rect",{"width":"7","height":"7","x":"3","y":"14","rx":"1"}]])
/**
 * The spokes run exactly between the rings. 4.93 is 7.07 from the centre on each axis, and 7.07 ×
 * √2 = 10, the outer radius; 9.17 gives 2.83 × √2 = 4, the inner one.
 */
export const LifeBuoyGlyph = /* @__PURE__ */ createGlyph('life-buoy', [["circle",{"cx":"12","cy":"12","r":"10"}],["path",{"d":"m4.93 4.93 4.24 4.24"}],["path",{"d":"m14.83 9.17 4.24-4.24"}],["path",{"d":"m14.83 14.83 4.24 4.24"}],["path",{"d":"m9.17 14.83-4.24 4.24"}],["circle",{"cx":"12","cy":"12","r":"4"}]])
/**
 * Each half is open towards the middle, and the bar from x 8 to 16 overlaps both ends, at 9 and
 * 15, by one unit.
 */
export const Link2Glyph = /* @__PURE__ */ createGlyph('link-2', [["path",{"d":"M9 17H7A5 5 0 0 1 7 7h2"}],["path",{"d":"M15 7h2a5 5 0 1 1 0 10h-2"}],["line",{"x1":"8","x2":"16","y1":"12","y2":"12"}]])
export const ListChecksGlyph = /* @__PURE__ */ createGlyph('list-checks', [["path",{"d":"M13 5h8"}],["path",{"d":"M13 12h8"}],["path",{"d":"M13 19h8"}],["path",{"d":"m3 17 2 2 4-4"}],["path",{"d":"m3 7 2 2 4-4"}]])
/**
 * An arc of radius 9 about (12,12) that leaves a gap of about 72 degrees, a fifth of the ring. The
 * gap is what makes a rotation visible.
 */
export const LoaderCircleGlyph = /* @__PURE__ */ createGlyph('loader-circle', [["path",{"d":"M21 12a9 9 0 1 1-6.219-8.56"}]])
/**
 * The shackle starts and ends on y 11, the top edge of the body, at x 7 and 17.
 */
export const LockGlyph = /* @__PURE__ */ createGlyph('lock', [["rect",{"width":"18","height":"11","x":"3","y":"11","rx":"2","ry":"2"}],["path",{"d":"M7 11V7a5 5 0 0 1 10 0v4"}]])
export const MailGlyph = /* @__PURE__ */ createGlyph('mail', [["path",{"d":"m22 7-8.991 5.727a2 2 0 0 1-2.009 0L2 7"}],["rect",{"x":"2","y":"4","width":"20","height":"16","rx":"2"}]])
/**
 * The two folds are each 15 long and offset in height, 5.764 to 20.764 at x 15 and 3.236 to 18.236
 * at x 9, which gives the sheet its zigzag.
 */
export const MapGlyph = /* @__PURE__ */ createGlyph('map', [["path",{"d":"M14.106 5.553a2 2 0 0 0 1.788 0l3.659-1.83A1 1 0 0 1 21 4.619v12.764a1 1 0 0 1-.553.894l-4.553 2.277a2 2 0 0 1-1.788 0l-4.212-2.106a2 2 0 0 0-1.788 0l-3.659 1.83A1 1 0 0 1 3 19.381V6.618a1 1 0 0 1 .553-.894l4.553-2.277a2 2 0 0 1 1.788 0z"}],["path",{"d":"M15 5.764v15"}],["path",{"d":"M9 3.236v15"}]])
/**
 * The pin's round top has radius 8 about (12,10), the centre of the inner circle too, so both must
 * move together.
 */
export const MapPinGlyph = /* @__PURE__ */ createGlyph('map-pin', [["path",{"d":"M20 10c0 4.993-5.539 10.193-7.399 11.799a1 1 0 0 1-1.202 0C9.539 20.193 4 14.993 4 10a8 8 0 0 1 16 0"}],["circle",{"cx":"12","cy":"10","r":"3"}]])
/**
 * Each corner sits at the outer end of its diagonal, (21,3) and (3,21). Minimize2Glyph has the
 * same diagonals with the corners at the inner ends, (14,10) and (10,14).
 */
export const Maximize2Glyph = /* @__PURE__ */ createGlyph('maximize-2', [["path",{"d":"M15 3h6v6"}],["path",{"d":"m21 3-7 7"}],["path",{"d":"m3 21 7-7"}],["path",{"d":"M9 21H3v-6"}]])
export const MenuGlyph = /* @__PURE__ */ createGlyph('menu', [["path",{"d":"M4 5h16"}],["path",{"d":"M4 12h16"}],["path",{"d":"M4 19h16"}]])
/**
 * The stem bends into the left branch, while the right one stops at (15,17), short of the stem, so
 * that it reads as joining.
 */
export const MergeGlyph = /* @__PURE__ */ createGlyph('merge', [["path",{"d":"m8 6 4-4 4 4"}],["path",{"d":"M12 2v10.3a4 4 0 0 1-1.172 2.872L4 22"}],["path",{"d":"m20 22-5-5"}]])
export const MessageCircleGlyph = /* @__PURE__ */ createGlyph('message-circle', [["path",{"d":"M2.992 16.342a2 2 0 0 1 .094 1.167l-1.065 3.29a1 1 0 0 0 1.236 1.168l3.413-.998a2 2 0 0 1 1.099.092 10 10 0 1 0-4.777-4.719"}]])
export const MessageSquareGlyph = /* @__PURE__ */ createGlyph('message-square', [["path",{"d":"M22 17a2 2 0 0 1-2 2H6.828a2 2 0 0 0-1.414.586l-2.202 2.202A.71.71 0 0 1 2 21.286V5a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2z"}]])
/**
 * The rear bubble is an open path from (20,9) to (8,16), leaving out the part that the front
 * bubble, which ends at x 16 and y 12, would cover.
 */
export const MessagesSquareGlyph = /* @__PURE__ */ createGlyph('messages-square', [["path",{"d":"M16 10a2 2 0 0 1-2 2H6.828a2 2 0 0 0-1.414.586l-2.202 2.202A.71.71 0 0 1 2 14.286V4a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2z"}],["path",{"d":"M20 9a2 2 0 0 1 2 2v10.286a.71.71 0 0 1-1.212.502l-2.202-2.202A2 2 0 0 0 17.172 19H10a2 2 0 0 1-2-2v-1"}]])
/**
 * A corner radius of 3 is half the capsule's width of 6, so its ends are full half circles. The
 * holder is an arc of radius 7 whose lowest point, (12,19), is where the stand begins.
 */
export const MicGlyph = /* @__PURE__ */ createGlyph('mic', [["path",{"d":"M12 19v3"}],["path",{"d":"M19 10v2a7 7 0 0 1-14 0v-2"}],["rect",{"x":"9","y":"2","width":"6","height":"13","rx":"3"}]])
/**
 * The pieces are cut on the slash: the holder resumes at (16.95,16.95) and the capsule runs from
 * (9,9) to (14.12,14.12).
 */
export const MicOffGlyph = /* @__PURE__ */ createGlyph('mic-off', [["path",{"d":"M12 19v3"}],["path",{"d":"M15 9.34V5a3 3 0 0 0-5.68-1.33"}],["path",{"d":"M16.95 16.95A7 7 0 0 1 5 12v-2"}],["path",{"d":"M18.89 13.23A7 7 0 0 0 19 12v-2"}],["path",{"d":"m2 2 20 20"}],["path",{"d":"M9 9v3a3 3 0 0 0 5.12 2.12"}]])
export const Minimize2Glyph = /* @__PURE__ */ createGlyph('minimize-2', [["path",{"d":"m14 10 7-7"}],["path",{"d":"M20 10h-6V4"}],["path",{"d":"m3 21 7-7"}],["path",{"d":"M4 14h6v6"}]])
/**
 * The stems end at (21,16) and (9,19), the right edges of the two heads: 18 + 3 and 6 + 3.
 */
export const MusicGlyph = /* @__PURE__ */ createGlyph('music', [["path",{"d":"M21 16V3a1 1 0 0 0-1.28-.96l-10 2.917a1 1 0 0 0-.72.96V19"}],["circle",{"cx":"18","cy":"16","r":"3"}],["circle",{"cx":"6","cy":"19","r":"3"}]])
/**
 * The bracket ends at x 5 and 19, the middle of the lower boxes, and on y 16, their top edge. The
 * stem joins it at y 12 to the upper box, which ends at y 8.
 */
export const NetworkGlyph = /* @__PURE__ */ createGlyph('network', [["rect",{"x":"16","y":"16","width":"6","height":"6","rx":"1"}],["rect",{"x":"2","y":"16","width":"6","height":"6","rx":"1"}],["rect",{"x":"9","y":"2","width":"6","height":"6","rx":"1"}],["path",{"d":"M5 16v-3a1 1 0 0 1 1-1h12a1 1 0 0 1 1 1v3"}],["path",{"d":"M12 12V8"}]])
/**
 * The page outline stops at (13.4,2) and (20,12.6) to leave room for the pen. The four ring
 * strokes cross its left edge, x 4, by 2 units on both sides.
 */
export const NotebookPenGlyph = /* @__PURE__ */ createGlyph('notebook-pen', [["path",{"d":"M13.4 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-7.4"}],["path",{"d":"M2 6h4"}],["path",{"d":"M2 10h4"}],["path",{"d":"M2 14h4"}],["path",{"d":"M2 18h4"}],["path",{"d":"M21.378 5.626a1 1 0 1 0-3.004-3.004l-5.01 5.012a2 2 0 0 0-.506.854l-.837 2.87a.5.5 0 0 0 .62.62l2.87-.837a2 2 0 0 0 .854-.506z"}]])
export const PaintbrushGlyph = /* @__PURE__ */ createGlyph('paintbrush', [["path",{"d":"m14.622 17.897-10.68-2.913"}],["path",{"d":"M18.376 2.622a1 1 0 1 1 3.002 3.002L17.36 9.643a.5.5 0 0 0 0 .707l.944.944a2.41 2.41 0 0 1 0 3.408l-.944.944a.5.5 0 0 1-.707 0L8.354 7.348a.5.5 0 0 1 0-.707l.944-.944a2.41 2.41 0 0 1 3.408 0l.944.944a.5.5 0 0 0 .707 0z"}],["path",{"d":"M9 8c-1.804 2.71-3.97 3.46-6.583 3.948a.507.507 0 0 0-.302.819l7.32 8.883a1 1 0 0 0 1.185.204C12.735 20.405 16 16.792 16 15"}]])
export const PanelLeftGlyph = /* @__PURE__ */ createGlyph('panel-left', [["rect",{"width":"18","height":"18","x":"3","y":"3","rx":"2"}],["path",{"d":"M9 3v18"}]])
/**
 * The divider at x 15 puts the narrow panel on the right, and the chevron with its tip at (7,12)
 * points away from it.
 */
export const PanelRightOpenGlyph = /* @__PURE__ */ createGlyph('panel-right-open', [["rect",{"width":"18","height":"18","x":"3","y":"3","rx":"2"}],["path",{"d":"M15 3v18"}],["path",{"d":"m10 15-3-3 3-3"}]])
export const PanelsTopLeftGlyph = /* @__PURE__ */ createGlyph('panels-top-left', [["rect",{"width":"18","height":"18","x":"3","y":"3","rx":"2"}],["path",{"d":"M3 9h18"}],["path",{"d":"M9 21V9"}]])
export const PencilGlyph = /* @__PURE__ */ createGlyph('pencil', [["path",{"d":"M21.174 6.812a1 1 0 0 0-3.986-3.987L3.842 16.174a2 2 0 0 0-.5.83l-1.321 4.352a.5.5 0 0 0 .623.622l4.353-1.32a2 2 0 0 0 .83-.497z"}],["path",{"d":"m15 5 4 4"}]])
export const PhoneGlyph = /* @__PURE__ */ createGlyph('phone', [["path",{"d":"M13.832 16.568a1 1 0 0 0 1.213-.303l.355-.465A2 2 0 0 1 17 15h3a2 2 0 0 1 2 2v3a2 2 0 0 1-2 2A18 18 0 0 1 2 4a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2v3a2 2 0 0 1-.8 1.6l-.468.351a1 1 0 0 0-.292 1.233 14 14 0 0 0 6.392 6.384"}]])
export const PinGlyph = /* @__PURE__ */ createGlyph('pin', [["path",{"d":"M12 17v5"}],["path",{"d":"M9 10.76a2 2 0 0 1-1.11 1.79l-1.78.9A2 2 0 0 0 5 15.24V16a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1v-.76a2 2 0 0 0-1.11-1.79l-1.78-.9A2 2 0 0 1 15 10.76V7a1 1 0 0 1 1-1 2 2 0 0 0 0-4H8a2 2 0 0 0 0 4 1 1 0 0 1 1 1z"}]])
export const PlayGlyph = /* @__PURE__ */ createGlyph('play', [["path",{"d":"M5 5a2 2 0 0 1 3.008-1.728l11.997 6.998a2 2 0 0 1 .003 3.458l-12 7A2 2 0 0 1 5 19z"}]])
export const PlusGlyph = /* @__PURE__ */ createGlyph('plus', [["path",{"d":"M5 12h14"}],["path",{"d":"M12 5v14"}]])
/**
 * The apex of the legs, (12,16), touches the board's lower edge: 14 + 2 = 16.
 */
export const PresentationGlyph = /* @__PURE__ */ createGlyph('presentation', [["path",{"d":"M2 3h20"}],["path",{"d":"M21 3v11a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V3"}],["path",{"d":"m7 21 5-5 5 5"}]])
/**
 * The wavy edges are a chain of small arcs and slanted lines on one closed path, so changing one
 * step shifts all the relative steps after it.
 */
export const ReceiptGlyph = /* @__PURE__ */ createGlyph('receipt', [["path",{"d":"M12 17V7"}],["path",{"d":"M16 8h-6a2 2 0 0 0 0 4h4a2 2 0 0 1 0 4H8"}],["path",{"d":"M4 3a1 1 0 0 1 1-1 1.3 1.3 0 0 1 .7.2l.933.6a1.3 1.3 0 0 0 1.4 0l.934-.6a1.3 1.3 0 0 1 1.4 0l.933.6a1.3 1.3 0 0 0 1.4 0l.933-.6a1.3 1.3 0 0 1 1.4 0l.934.6a1.3 1.3 0 0 0 1.4 0l.933-.6A1.3 1.3 0 0 1 19 2a1 1 0 0 1 1 1v18a1 1 0 0 1-1 1 1.3 1.3 0 0 1-.7-.2l-.933-.6a1.3 1.3 0 0 0-1.4 0l-.934.6a1.3 1.3 0 0 1-1.4 0l-.933-.6a1.3 1.3 0 0 0-1.4 0l-.933.6a1.3 1.3 0 0 1-1.4 0l-.934-.6a1.3 1.3 0 0 0-1.4 0l-.933.6a1.3 1.3 0 0 1-.7.2 1 1 0 0 1-1-1z"}]])
/**
 * The second arrow is the first turned by half a turn about (12,12): the arcs start at (3,12) and
 * (21,12).
 */
export const RefreshCwGlyph = /* @__PURE__ */ createGlyph('refresh-cw', [["path",{"d":"M3 12a9 9 0 0 1 9-9 9.75 9.75 0 0 1 6.74 2.74L21 8"}],["path",{"d":"M21 3v5h-5"}],["path",{"d":"M21 12a9 9 0 0 1-9 9 9.75 9.75 0 0 1-6.74-2.74L3 16"}],["path",{"d":"M8 16H3v5"}]])
export const RocketGlyph = /* @__PURE__ */ createGlyph('rocket', [["path",{"d":"M12 15v5s3.03-.55 4-2c1.08-1.62 0-5 0-5"}],["path",{"d":"M4.5 16.5c-1.5 1.26-2 5-2 5s3.74-.5 5-2c.71-.84.7-2.13-.09-2.91a2.18 2.18 0 0 0-2.91-.09"}],["path",{"d":"M9 12a22 22 0 0 1 2-3.95A12.88 12.88 0 0 1 22 2c0 2.72-.78 7.5-6 11a22.4 22.4 0 0 1-4 2z"}],["path",{"d":"M9 12H4s.55-3.03 2-4c1.62-1.08 5 .05 5 .05"}]])
/**
 * Its first arc has the same ends as that of RefreshCwGlyph, (3,12) and (12,3). The flags differ:
 * '0 1' there takes the quarter clockwise, '1 0' here the three quarters the other way.
 */
export const RotateCcwGlyph = /* @__PURE__ */ createGlyph('rotate-ccw', [["path",{"d":"M3 12a9 9 0 1 0 9-9 9.75 9.75 0 0 0-6.74 2.74L3 8"}],["path",{"d":"M3 3v5h5"}]])
export const SaveGlyph = /* @__PURE__ */ createGlyph('save', [["path",{"d":"M15.2 3a2 2 0 0 1 1.4.6l3.8 3.8a2 2 0 0 1 .6 1.4V19a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2z"}],["path",{"d":"M17 21v-7a1 1 0 0 0-1-1H8a1 1 0 0 0-1 1v7"}],["path",{"d":"M7 3v4a1 1 0 0 0 1 1h7"}]])
/**
 * The handle begins on the rim of the lens: (16.66 − 11) × √2 is about 8, the radius.
 */
export const SearchGlyph = /* @__PURE__ */ createGlyph('search', [["path",{"d":"m21 21-4.34-4.34"}],["circle",{"cx":"11","cy":"11","r":"8"}]])
export const SendGlyph = /* @__PURE__ */ createGlyph('send', [["path",{"d":"M10.03 15.76a3 3 0 0 0-1.8-1.8l-5.71-2.08a1 1 0 0 1 .1-1.8l17-7a1 1 0 0 1 1.3 1.3l-7 17a1 1 0 0 1-1.86-.04z"}],["path",{"d":"M20.7 3.3 9.34 14.66"}]])
export const SettingsGlyph = /* @__PURE__ */ createGlyph('settings', [["path",{"d":"M9.671 4.136a2.34 2.34 0 0 1 4.659 0 2.34 2.34 0 0 0 3.319 1.915 2.34 2.34 0 0 1 2.33 4.033 2.34 2.34 0 0 0 0 3.831 2.34 2.34 0 0 1-2.33 4.033 2.34 2.34 0 0 0-3.319 1.915 2.34 2.34 0 0 1-4.659 0 2.34 2.34 0 0 0-3.32-1.915 2.34 2.34 0 0 1-2.33-4.033 2.34 2.34 0 0 0 0-3.831A2.34 2.34 0 0 1 6.35 6.051a2.34 2.34 0 0 0 3.319-1.915"}],["circle",{"cx":"12","cy":"12","r":"3"}]])
/**
 * The square covers 14 to 21 in height, as does the circle, 17.5 ± 3.5, so both stand on one line.
 */
export const ShapesGlyph = /* @__PURE__ */ createGlyph('shapes', [["path",{"d":"M8.3 10a.7.7 0 0 1-.626-1.079L11.4 3a.7.7 0 0 1 1.198-.043L16.3 8.9a.7.7 0 0 1-.572 1.1Z"}],["rect",{"x":"3","y":"14","width":"7","height":"7","rx":"1"}],["circle",{"cx":"17.5","cy":"17.5","r":"3.5"}]])
export const SigmaGlyph = /* @__PURE__ */ createGlyph('sigma', [["path",{"d":"M18 7V5a1 1 0 0 0-1-1H6.5a.5.5 0 0 0-.4.8l4.5 6a2 2 0 0 1 0 2.4l-4.5 6a.5.5 0 0 0 .4.8H17a1 1 0 0 0 1-1v-2"}]])
export const SkipForwardGlyph = /* @__PURE__ */ createGlyph('skip-forward', [["path",{"d":"M21 4v16"}],["path",{"d":"M6.029 4.285A2 2 0 0 0 3 6v12a2 2 0 0 0 3.029 1.715l9.997-5.998a2 2 0 0 0 .003-3.432z"}]])
/**
 * The small plus is centred on (20,4) and the ring on (4,20), at opposite corners of the large
 * star around (12,12).
 */
export const SparklesGlyph = /* @__PURE__ */ createGlyph('sparkles', [["path",{"d":"M11.017 2.814a1 1 0 0 1 1.966 0l1.051 5.558a2 2 0 0 0 1.594 1.594l5.558 1.051a1 1 0 0 1 0 1.966l-5.558 1.051a2 2 0 0 0-1.594 1.594l-1.051 5.558a1 1 0 0 1-1.966 0l-1.051-5.558a2 2 0 0 0-1.594-1.594l-5.558-1.051a1 1 0 0 1 0-1.966l5.558-1.051a2 2 0 0 0 1.594-1.594z"}],["path",{"d":"M20 2v4"}],["path",{"d":"M22 4h-4"}],["circle",{"cx":"4","cy":"20","r":"2"}]])
export const StarGlyph = /* @__PURE__ */ createGlyph('star', [["path",{"d":"M11.525 2.295a.53.53 0 0 1 .95 0l2.31 4.679a2.12 2.12 0 0 0 1.595 1.16l5.166.756a.53.53 0 0 1 .294.904l-3.736 3.638a2.12 2.12 0 0 0-.611 1.878l.882 5.14a.53.53 0 0 1-.771.56l-4.618-2.428a2.12 2.12 0 0 0-1.973 0L6.396 21.01a.53.53 0 0 1-.77-.56l.881-5.139a2.12 2.12 0 0 0-.611-1.879L2.16 9.795a.53.53 0 0 1 .294-.906l5.165-.755a2.12 2.12 0 0 0 1.597-1.16z"}]])
export const StickyNoteGlyph = /* @__PURE__ */ createGlyph('sticky-note', [["path",{"d":"M21 9a2.4 2.4 0 0 0-.706-1.706l-3.588-3.588A2.4 2.4 0 0 0 15 3H5a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h14a2 2 0 0 0 2-2z"}],["path",{"d":"M15 3v5a1 1 0 0 0 1 1h5"}]])
/**
 * Rules at y 9 and 15 give three rows of 6 units, and the one at x 12 makes two equal columns.
 */
export const TableGlyph = /* @__PURE__ */ createGlyph('table', [["path",{"d":"M12 3v18"}],["rect",{"width":"18","height":"18","x":"3","y":"3","rx":"2"}],["path",{"d":"M3 9h18"}],["path",{"d":"M3 15h18"}]])
export const TerminalGlyph = /* @__PURE__ */ createGlyph('terminal', [["path",{"d":"M12 19h8"}],["path",{"d":"m4 17 6-6-6-6"}]])
/**
 * The field's outline is open between x 5 and 13, which leaves room for the text cursor that
 * stands at x 9.
 */
export const TextCursorInputGlyph = /* @__PURE__ */ createGlyph('text-cursor-input', [["path",{"d":"M12 20h-1a2 2 0 0 1-2-2 2 2 0 0 1-2 2H6"}],["path",{"d":"M13 8h7a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-7"}],["path",{"d":"M5 16H4a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2h1"}],["path",{"d":"M6 4h1a2 2 0 0 1 2 2 2 2 0 0 1 2-2h1"}],["path",{"d":"M9 6v12"}]])
export const ThumbsUpGlyph = /* @__PURE__ */ createGlyph('thumbs-up', [["path",{"d":"M15 5.88 14 10h5.83a2 2 0 0 1 1.92 2.56l-2.33 8A2 2 0 0 1 17.5 22H4a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2h2.76a2 2 0 0 0 1.79-1.11L12 2a3.13 3.13 0 0 1 3 3.88"}],["path",{"d":"M7 10v12"}]])
export const TimerResetGlyph = /* @__PURE__ */ createGlyph('timer-reset', [["path",{"d":"M10 2h4"}],["path",{"d":"M12 14v-4"}],["path",{"d":"M4 13a8 8 0 0 1 8-7 8 8 0 1 1-5.3 14L4 17.6"}],["path",{"d":"M9 17H4v5"}]])
/**
 * The bin's sides start and end on y 6, where the lid's line from x 3 to 21 closes them. The
 * handle rises from the same line, between x 8 and 16.
 */
export const Trash2Glyph = /* @__PURE__ */ createGlyph('trash-2', [["path",{"d":"M10 11v6"}],["path",{"d":"M14 11v6"}],["path",{"d":"M19 6v14a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2V6"}],["path",{"d":"M3 6h18"}],["path",{"d":"M8 6V4a2 2 0 0 1 2-2h4a2 2 0 0 1 2 2v2"}]])
export const TrendingUpGlyph = /* @__PURE__ */ createGlyph('trending-up', [["path",{"d":"M16 7h6v6"}],["path",{"d":"m22 7-8.5 8.5-5-5L2 17"}]])
export const TriangleAlertGlyph = /* @__PURE__ */ createGlyph('triangle-alert', [["path",{"d":"m21.73 18-8-14a2 2 0 0 0-3.48 0l-8 14A2 2 0 0 0 4 21h16a2 2 0 0 0 1.73-3"}],["path",{"d":"M12 9v4"}],["path",{"d":"M12 17h.01"}]])
export const TypeGlyph = /* @__PURE__ */ createGlyph('type', [["path",{"d":"M12 4v16"}],["path",{"d":"M4 7V5a1 1 0 0 1 1-1h14a1 1 0 0 1 1 1v2"}],["path",{"d":"M9 20h6"}]])
/**
 * The line leaves the arrow's tip at (4,9) and turns back through two quarter arcs of radius 5.5,
 * from y 9 down to y 20.
 */
export const Undo2Glyph = /* @__PURE__ */ createGlyph('undo-2', [["path",{"d":"M9 14 4 9l5-5"}],["path",{"d":"M4 9h10.5a5.5 5.5 0 0 1 5.5 5.5 5.5 5.5 0 0 1-5.5 5.5H11"}]])
export const UnfoldVerticalGlyph = /* @__PURE__ */ createGlyph('unfold-vertical', [["path",{"d":"M10 12H8"}],["path",{"d":"M12 16v6"}],["path",{"d":"M12 2v6"}],["path",{"d":"M16 12h-2"}],["path",{"d":"M22 12h-2"}],["path",{"d":"M4 12H2"}],["path",{"d":"m9 19 3 3 3-3"}],["path",{"d":"m9 5 3-3 3 3"}]])
export const UploadGlyph = /* @__PURE__ */ createGlyph('upload', [["path",{"d":"M12 3v12"}],["path",{"d":"m17 8-5-5-5 5"}],["path",{"d":"M21 15v4a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2v-4"}]])
export const UserGlyph = /* @__PURE__ */ createGlyph('user', [["path",{"d":"M19 21v-2a4 4 0 0 0-4-4H9a4 4 0 0 0-4 4v2"}],["circle",{"cx":"12","cy":"7","r":"4"}]])
/**
 * The second person is only hinted at by an arc beside the head and part of a shoulder; full
 * shapes would cross the first person.
 */
export const UsersGlyph = /* @__PURE__ */ createGlyph('users', [["path",{"d":"M16 21v-2a4 4 0 0 0-4-4H6a4 4 0 0 0-4 4v2"}],["path",{"d":"M16 3.128a4 4 0 0 1 0 7.744"}],["path",{"d":"M22 21v-2a4 4 0 0 0-3-3.87"}],["circle",{"cx":"9","cy":"7","r":"4"}]])
/**
 * The lens is open on its left, where the body's right edge at x 16 closes it.
 */
export const VideoGlyph = /* @__PURE__ */ createGlyph('video', [["path",{"d":"m16 13 5.223 3.482a.5.5 0 0 0 .777-.416V7.87a.5.5 0 0 0-.752-.432L16 10.5"}],["rect",{"x":"2","y":"6","width":"14","height":"12","rx":"2"}]])
/**
 * Six short strokes pair up as three plus signs, centred on (5,8), (19,16) and (10,3); the last is
 * half as large as the others.
 */
export const WandSparklesGlyph = /* @__PURE__ */ createGlyph('wand-sparkles', [["path",{"d":"m21.64 3.64-1.28-1.28a1.21 1.21 0 0 0-1.72 0L2.36 18.64a1.21 1.21 0 0 0 0 1.72l1.28 1.28a1.2 1.2 0 0 0 1.72 0L21.64 5.36a1.2 1.2 0 0 0 0-1.72"}],["path",{"d":"m14 7 3 3"}],["path",{"d":"M5 6v4"}],["path",{"d":"M19 14v4"}],["path",{"d":"M10 2v2"}],["path",{"d":"M7 8H3"}],["path",{"d":"M21 16h-4"}],["path",{"d":"M11 3H9"}]])
export const WebhookGlyph = /* @__PURE__ */ createGlyph('webhook', [["path",{"d":"M18 16.98h-5.99c-1.1 0-1.95.94-2.48 1.9A4 4 0 0 1 2 17c.01-.7.2-1.4.57-2"}],["path",{"d":"m6 17 3.13-5.78c.53-.97.1-2.18-.5-3.1a4 4 0 1 1 6.89-4.06"}],["path",{"d":"m12 6 3.13 5.73C15.66 12.7 16.9 13 18 13a4 4 0 0 1 0 8"}]])
/**
 * The turn has a stated radius of 1 but spans 7 units, from y 12 to 19, so SVG scales it up to
 * 3.5. The line then ends at (13,19), the tip of the arrow.
 */
export const WrapTextGlyph = /* @__PURE__ */ createGlyph('wrap-text', [["path",{"d":"m16 16-3 3 3 3"}],["path",{"d":"M3 12h14.5a1 1 0 0 1 0 7H13"}],["path",{"d":"M3 19h6"}],["path",{"d":"M3 5h18"}]])
export const WrenchGlyph = /* @__PURE__ */ createGlyph('wrench', [["path",{"d":"M14.7 6.3a1 1 0 0 0 0 1.4l1.6 1.6a1 1 0 0 0 1.4 0l3.106-3.105c.32-.322.863-.22.983.218a6 6 0 0 1-8.259 7.057l-7.91 7.91a1 1 0 0 1-2.999-3l7.91-7.91a6 6 0 0 1 7.057-8.259c.438.12.54.662.219.984z"}]])
export const XGlyph = /* @__PURE__ */ createGlyph('x', [["path",{"d":"M18 6 6 18"}],["path",{"d":"m6 6 12 12"}]])
/**
 * FallbackZap in `by-name/resolver.tsx` draws this when it needs an icon without loading the set,
 * so the export has to stay.
 */
export const ZapGlyph = /* @__PURE__ */ createGlyph('zap', [["path",{"d":"M15.914 4a1.5 1.5 0 0 0-2.474-1.561l-9 9A1.5 1.5 0 0 0 5.5 14h4.002a.5.5 0 0 1 .471.666L8.086 20a1.5 1.5 0 0 0 2.475 1.56l9-9A1.5 1.5 0 0 0 18.5 10h-3.997a.5.5 0 0 1-.472-.667z"}]])
/**
 * The same four paths as Maximize2Glyph; only the name given to `createGlyph` differs.
 */
export const MaximizeGlyph = /* @__PURE__ */ createGlyph('maximize', [["path",{"d":"M15 3h6v6"}],["path",{"d":"m21 3-7 7"}],["path",{"d":"m3 21 7-7"}],["path",{"d":"M9 21H3v-6"}]])
