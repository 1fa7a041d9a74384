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

export const SOLUTIONS_GLYPHS: readonly GlyphRow[] = [
  {"id":"solutions","color":"#DC2626","glyph":{"s":"M12 7.7a4.3 4.3 0 1 0 0 8.6 4.3 4.3 0 1 0 0-8.6zM12 5.5v2.2M12 16.3v2.2M5.5 12h2.2M16.3 12h2.2","n":[12,12,2],"line":{"s":"M12 5v2M12 17v2M5 12h2M17 12h2","n":[12,12,2]},"ring":true}},
  {"id":"healthcare","color":"#0C95D4","glyph":{"s":"M12 7v10M7 12h10","n":[12,12,2],"bold":{"s":"M9.9 6.3h4.2v3.6h3.6v4.2h-3.6v3.6H9.9v-3.6H6.3V9.9h3.6z","n":[12,12,1.2]},"line":{"s":"M12 7v10M7 12h10","n":[12,12,2]},"ring":true}},
  {"id":"legal","color":"#2D69EB","glyph":{"s":"M7.5 10L12 7l4.5 3M8.3 13v3M15.7 13v3","n":[12,14,1.5],"bold":{"s":"M12 6l5.8 3.4v0.7H6.2v-0.7zM8 12.2v3M12 12.2v3M16 12.2v3M6.5 17.4h11","n":[12,8.5,1.2]},"line":{"s":"M7 9.5l5-3.2 5 3.2M8 16.7h8","n":[12,12,2]},"ring":true}},
  {"id":"hospitality","color":"#BF27D3","glyph":{"s":"M7 15.5a5 5 0 0 1 10 0z","n":[12,7.5,1.4],"bold":{"s":"M6.8 14.5a5.2 5.2 0 0 1 10.4 0zM6.2 16.8h11.6","n":[12,7.6,1.2]},"line":{"s":"M7 16a5 5 0 0 1 10 0z","n":[12,7,2]},"ring":true}},
  {"id":"real-estate","color":"#7C3BED","glyph":{"s":"M7.5 16.5v-6L12 6.8l4.5 3.7v6z","n":[12,12.7,1.5],"bold":{"s":"M12 8.7l4.2 3.6v5.2H7.8v-5.2zM6 11.2l6-5.1 6 5.1","n":[12,14,1.4]},"line":{"s":"M7.3 16v-5.3L12 6.7l4.7 4V16","n":[12,14,2]},"ring":true}},
  {"id":"agriculture","color":"#149443","glyph":{"s":"M12 17.5v-3c0-2.5-2-4-5-4 0 2.5 2 4 5 4M12 14.5c0-2.5 2-4 5-4 0 2.5-2 4-5 4","n":[12,7.3,1.5],"bold":{"s":"M11.6 15c0-3-2-4.7-5.4-4.7 0 3 2 4.7 5.4 4.7zM12.4 15c0-3 2-4.7 5.4-4.7 0 3-2 4.7-5.4 4.7zM12 14.5v3.3","n":[12,7.7,1.9]},"line":{"s":"M12 18c0-3-2-5-5.5-5M12 18c0-3 2-5 5.5-5","n":[12,8.5,2]},"ring":true}},
]
