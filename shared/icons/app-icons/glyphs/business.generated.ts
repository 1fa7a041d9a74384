// Written by `npm run generate`; change the generator, not this file.
/*! Drawings from lucide-react, in part.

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
import type { GlyphRow } from '../drawing'

export const BUSINESS_GLYPHS: readonly GlyphRow[] = [
  {"id":"hub","color":"#079077","glyph":{"s":"M3 10A2 2 0 0 1 3.709 8.472L10.709 2.472A2 2 0 0 1 13.291 2.472L20.291 8.472A2 2 0 0 1 21 10V19A2 2 0 0 1 19 21H5A2 2 0 0 1 3 19ZM11 14.5V21M13 14.5V21","n":[12,14.5,2.05]}},
  {"id":"organizations","color":"#04686B","glyph":{"s":"M7.3 20v-2.3a4.7 4.7 0 0 1 9.4 0V20zM1.3 19v-1a4 4 0 0 1 4-4 8 8 0 0 0-0.6 3.7V19zM22.7 19v-1a4 4 0 0 0-4-4 8 8 0 0 1 0.6 3.7V19z","f":[[4.7,9.7,2.4],[19.3,9.7,2.4]],"n":[12,7.3,3.6],"small":{"s":"M7.3 20v-2.3a4.7 4.7 0 0 1 9.4 0V20zM1.3 19v-1a4 4 0 0 1 4-4 8 8 0 0 0-0.6 3.7V19zM22.7 19v-1a4 4 0 0 0-4-4 8 8 0 0 1 0.6 3.7V19z","f":[[4.3,9.5,2.5],[12,7,3.7],[19.7,9.5,2.5]],"n":[12,17,1.2]},"line":{"s":"M7 20v-2a5 5 0 0 1 10 0v2M2 19v-1a4 4 0 0 1 2.5-3.7M22 19v-1a4 4 0 0 0-2.5-3.7M12 4.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 1 0 0-5zM4.5 8.3a1.2 1.2 0 1 0 0 2.4 1.2 1.2 0 1 0 0-2.4zM19.5 8.3a1.2 1.2 0 1 0 0 2.4 1.2 1.2 0 1 0 0-2.4z","f":[[4.5,9.5,1],[19.5,9.5,1],[12,18,1]],"n":[12,7,2]}}},
  {"id":"hr","color":"#068E85","glyph":{"s":"M5 4.5h14a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-14a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM15 10h3.5M15 14.3h3.5M5.8 15.8c1.2-1.7 4.4-1.7 5.6 0","n":[8.6,10,2],"small":{"s":"M5 4.5h14a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-14a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM14.5 9.5h4M14.5 14.5h4","n":[8,12,2.8]}}},
  {"id":"finance","color":"#0B7A67","glyph":{"s":"M5.5 7.5h13a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-7a3 3 0 0 1 3-3zM5 7.7l10.5-3.9a1.5 1.5 0 0 1 2 1.4v2.3","n":[16.5,14,1.9]}},
  {"id":"invoices","color":"#098E90","glyph":{"s":"M5 4a1.5 1.5 0 0 1 1.5-1.5h11A1.5 1.5 0 0 1 19 4v17.5l-3.5-2-3.5 2-3.5-2-3.5 2zM9 7.3h6M9 11.3h3","n":[14.5,15.2,1.4],"line":{"s":"M5 4a1.5 1.5 0 0 1 1.5-1.5h11A1.5 1.5 0 0 1 19 4v17.5l-3.5-2-3.5 2-3.5-2-3.5 2zM9 7.3h6M9 11.3h3","n":[15,15,1]}}},
  {"id":"logistics","color":"#0B675C","glyph":{"s":"M4 4h8a2 2 0 0 1 2 2v6.5a2 2 0 0 1-2 2h-8a2 2 0 0 1-2-2v-6.5a2 2 0 0 1 2-2zM16.5 7.5H19l3 3.7v3.3h-5.5z","f":[[6.5,18.5,2.2]],"n":[17.7,18.5,2.2],"line":{"s":"M14 18V6A2 2 0 0 0 12 4H4A2 2 0 0 0 2 6V17A1 1 0 0 0 3 18H5M15 18H9M19 18H21A1 1 0 0 0 22 17V13.35A1 1 0 0 0 21.78 12.726L18.3 8.376A1 1 0 0 0 17.52 8H14M17 16a2 2 0 1 0 0 4 2 2 0 1 0 0-4zM7 16a2 2 0 1 0 0 4 2 2 0 1 0 0-4z","n":[7,18,2]}}},
  {"id":"reports","color":"#048681","glyph":{"s":"M10.5 4.7a8.4 8.4 0 1 0 8.8 8.8h-8.8zM14 2.5a8 8 0 0 1 7.5 7.5H14z","n":[7.3,16,1.4]}},
]
