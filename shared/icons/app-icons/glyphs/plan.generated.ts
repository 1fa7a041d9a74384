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

export const PLAN_GLYPHS: readonly GlyphRow[] = [
  {"id":"planner","color":"#EC5C0C","glyph":{"s":"M7.5 2.5h10a2.5 2.5 0 0 1 2.5 2.5v14a2.5 2.5 0 0 1-2.5 2.5h-10a2.5 2.5 0 0 1-2.5-2.5v-14a2.5 2.5 0 0 1 2.5-2.5zM9.3 2.5v19M3 8h2M3 16h2","n":[15,8,1.9],"line":{"s":"M6 2h12a2 2 0 0 1 2 2v16a2 2 0 0 1-2 2h-12a2 2 0 0 1-2-2v-16a2 2 0 0 1 2-2zM2 7h4M2 12h4M2 17h4","n":[13.5,8.5,2]}}},
  {"id":"calendar","color":"#F15D22","glyph":{"s":"M6 5h12a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3h-12a3 3 0 0 1-3-3v-10a3 3 0 0 1 3-3zM3 10.3h18M8 2.8V6M16 2.8V6","n":[15.7,16,2],"line":{"s":"M8 2V5M16 2V5M5 3h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-14a2 2 0 0 1 2-2zM3 9H21","n":[15.5,15.5,2]}}},
  {"id":"tasks","color":"#E47207","glyph":{"s":"M3 7l2.2 2.2L9.5 4.5M13.5 7H21M13.5 17H21","n":[6,17,2.2],"bold":{"s":"M12 2.3a9.7 9.7 0 1 0 0 19.4 9.7 9.7 0 1 0 0-19.4zM7.3 12.5l3.2 3.2 6-6.5","n":[16.5,9.2,1.2]}}},
  {"id":"projects","color":"#CE581C","glyph":{"s":"M5.5 7h13a3 3 0 0 1 3 3v7.5a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-7.5a3 3 0 0 1 3-3zM8.5 7V5.5a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2V7M2.5 13h19","n":[12,13,2.2]}},
  {"id":"boards","color":"#F56C0A","glyph":{"s":"M6.5 3h11a3.5 3.5 0 0 1 3.5 3.5v11a3.5 3.5 0 0 1-3.5 3.5h-11a3.5 3.5 0 0 1-3.5-3.5v-11a3.5 3.5 0 0 1 3.5-3.5zM7.5 7.5v6M12 7.5v3M16.5 7.5v9","n":[12,15,1.3],"line":{"s":"M6.5 3h11a3.5 3.5 0 0 1 3.5 3.5v11a3.5 3.5 0 0 1-3.5 3.5h-11a3.5 3.5 0 0 1-3.5-3.5v-11a3.5 3.5 0 0 1 3.5-3.5zM7.5 7.5v6M12 7.5v3M16.5 7.5v9","n":[12,14.5,1]}}},
  {"id":"dashboards","color":"#C86D07","glyph":{"s":"M4.2 19.5a9.8 9.8 0 1 1 15.6 0zM12 14.5l4.2-5.3","n":[12,14.5,2.2],"line":{"s":"M12 14L16 10M3.34 19A10 10 0 1 1 20.66 19","n":[12,14,2]}}},
  {"id":"pages","color":"#AD5702","glyph":{"s":"M5.5 3.5h13a3 3 0 0 1 3 3v11a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3zM2.5 10h19M12.5 15.7h5","f":[[6.2,6.5,1],[9.4,6.5,1]],"n":[7.5,15.7,1.9],"small":{"s":"M5.5 3.5h13a3 3 0 0 1 3 3v11a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3zM2.5 10h19M12.5 15.7h5","f":[]},"line":{"s":"M4 4h16a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-12a2 2 0 0 1 2-2zM2 9h20M13 14.5h5","n":[7.5,14.5,2]}}},
  {"id":"goals","color":"#E95C20","glyph":{"s":"M12 2.5a9.5 9.5 0 1 0 0 19 9.5 9.5 0 1 0 0-19zM12 6.7a5.3 5.3 0 1 0 0 10.6 5.3 5.3 0 1 0 0-10.6z","n":[12,12,2]}},
  {"id":"time-tracking","color":"#CB6E0B","glyph":{"s":"M12 5.7a8 8 0 1 0 0 16 8 8 0 1 0 0-16zM9.5 2.5h5M18 7.5l1.5-1.5M12 13.7V9","n":[12,14,1.9],"line":{"s":"M10 2L14 2M12 14L15 11M12 6a8 8 0 1 0 0 16 8 8 0 1 0 0-16z","n":[12,14,2]}}},
  {"id":"reminders","color":"#F36716","glyph":{"s":"M12 2.5a6.2 6.2 0 0 1 6.2 6.2c0 4.2 1.2 5.4 2.3 6.7a0.9 0.9 0 0 1-0.7 1.4H4.2a0.9 0.9 0 0 1-0.7-1.4c1.1-1.3 2.3-2.5 2.3-6.7A6.2 6.2 0 0 1 12 2.5z","n":[12,20.5,2],"line":{"s":"M10.268 21A2 2 0 0 0 13.732 21M3.262 15.326A1 1 0 0 0 4 17H20A1 1 0 0 0 20.74 15.327C19.41 13.956 18 12.499 18 8A6 6 0 0 0 6 8C6 12.499 4.589 13.956 3.262 15.326","n":[12,10,2]}}},
  {"id":"ideas","color":"#DC7B04","glyph":{"s":"M9 17c0-3-3.7-3.8-3.7-8a6.7 6.7 0 0 1 13.4 0c0 4.2-3.7 5-3.7 8zM9.8 20.7h4.4","n":[12,9,2],"line":{"s":"M15 14C15.2 13 15.7 12.3 16.5 11.5 17.5 10.6 18 9.3 18 8A6 6 0 0 0 6 8C6 9 6.2 10.2 7.5 11.5 8.2 12.2 8.8 13 9 14M9 18H15M10 22H14","n":[12,8,2]}}},
  {"id":"approvals","color":"#B84F1E","glyph":{"s":"M10 8v4.5H6.5a3 3 0 0 0-3 3V17h17v-1.5a3 3 0 0 0-3-3H14V8zM5 20.7h14","n":[12,6,3.8],"line":{"s":"M10 7v6H6a2 2 0 0 0-2 2v2h16v-2a2 2 0 0 0-2-2h-4V7M5 21h14M12 2.6a2.7 2.7 0 1 0 0 5.4 2.7 2.7 0 1 0 0-5.4z","n":[12,5.3,2]}}},
]
