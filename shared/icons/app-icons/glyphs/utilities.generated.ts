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

export const UTILITIES_GLYPHS: readonly GlyphRow[] = [
  {"id":"tools","color":"#B62494","glyph":{"s":"M14.7 6.3A1 1 0 0 0 14.7 7.7L16.3 9.3A1 1 0 0 0 17.7 9.3L20.806 6.195C21.126 5.873 21.669 5.975 21.789 6.413A6 6 0 0 1 13.53 13.47L5.62 21.38A1 1 0 0 1 2.621 18.38L10.531 10.47A6 6 0 0 1 17.588 2.211C18.026 2.331 18.128 2.873 17.807 3.195Z","n":[18.7,19,2]}},
  {"id":"utilities","color":"#A44389","glyph":{"s":"M9.671 4.136A2.34 2.34 0 0 1 14.33 4.136 2.34 2.34 0 0 0 17.649 6.051 2.34 2.34 0 0 1 19.979 10.084 2.34 2.34 0 0 0 19.979 13.915 2.34 2.34 0 0 1 17.649 17.948 2.34 2.34 0 0 0 14.33 19.863 2.34 2.34 0 0 1 9.671 19.863 2.34 2.34 0 0 0 6.351 17.948 2.34 2.34 0 0 1 4.021 13.915 2.34 2.34 0 0 0 4.021 10.084 2.34 2.34 0 0 1 6.35 6.051 2.34 2.34 0 0 0 9.669 4.136","n":[12,12,3.2]}},
  {"id":"e-sign","color":"#A70180","glyph":{"s":"M16.3 3.5a2.7 2.7 0 0 1 3.9 3.9L10.3 17l-5.5 1.5L6.4 13zM14 5.5l4.2 4.2M10.5 21c2-2.3 3 1 5.3-0.5","n":[20,20,1.5],"small":{"s":"M16.3 3.5a2.7 2.7 0 0 1 3.9 3.9L10.3 17l-5.5 1.5L6.4 13zM11.5 20.5h4"}}},
  {"id":"images","color":"#E33184","glyph":{"s":"M6.5 3h11a3.5 3.5 0 0 1 3.5 3.5v11a3.5 3.5 0 0 1-3.5 3.5h-11a3.5 3.5 0 0 1-3.5-3.5v-11a3.5 3.5 0 0 1 3.5-3.5zM3 18l5.5-5.5 4.5 4.5 3-2.5 5 4","n":[15.5,8.3,2],"line":{"s":"M5 3h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-14a2 2 0 0 1 2-2zM21 15l-3.1-3.1a2 2 0 0 0-2.8 0L6 21","n":[9,9,2]}}},
  {"id":"video","color":"#CA218C","glyph":{"s":"M5.5 3.5h13a3 3 0 0 1 3 3v11a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3zM2.5 9.5h19M9.5 3.5l-2.5 6M16.5 3.5l-2.5 6","n":[12,15.5,2.2]}},
  {"id":"music","color":"#E93A80","glyph":{"s":"M8.7 18V5.5l11.5-2.5v13M8.7 9.5L20.2 7","f":[[6.3,18,3.4]],"n":[17.8,16,3.4],"line":{"s":"M9 18V5l12-2v13M6.2 15.2a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 1 0 0-5.6zM18.2 13.2a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 1 0 0-5.6z","n":[18.2,16,2]}}},
  {"id":"camera","color":"#C4319D","glyph":{"s":"M13.997 4A2 2 0 0 1 15.757 5.05L16.243 5.95A2 2 0 0 0 18.003 7H20A2 2 0 0 1 22 9V18A2 2 0 0 1 20 20H4A2 2 0 0 1 2 18V9A2 2 0 0 1 4 7H5.997A2 2 0 0 0 7.756 5.952L8.245 5.048A2 2 0 0 1 10.004 4Z","n":[12,13,3.4]}},
  {"id":"print","color":"#BA2C77","glyph":{"s":"M4.5 8.5h15a2.5 2.5 0 0 1 2.5 2.5v3.5a2.5 2.5 0 0 1-2.5 2.5h-15a2.5 2.5 0 0 1-2.5-2.5v-3.5a2.5 2.5 0 0 1 2.5-2.5zM7 8.5V3h10v5.5M7 17v4h10v-4","n":[17.7,12.5,1.3],"line":{"s":"M6 18H4A2 2 0 0 1 2 16V11A2 2 0 0 1 4 9H20A2 2 0 0 1 22 11V16A2 2 0 0 1 20 18H18M6 9V3A1 1 0 0 1 7 2H17A1 1 0 0 1 18 3V9M7 14h10a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1h-10a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1z","n":[18.5,12,0.8]}}},
  {"id":"calculator","color":"#D936A5","glyph":{"s":"M7.5 2.5h9a3 3 0 0 1 3 3v13a3 3 0 0 1-3 3h-9a3 3 0 0 1-3-3v-13a3 3 0 0 1 3-3zM8.7 7h6.6","f":[[9,12.3,1.4],[15,12.3,1.4],[9,17.2,1.4]],"n":[15,17.2,1.4],"small":{"s":"M7.5 2.5h9a3 3 0 0 1 3 3v13a3 3 0 0 1-3 3h-9a3 3 0 0 1-3-3v-13a3 3 0 0 1 3-3zM8.7 7.3h6.6","f":[[9,15,1.9]],"n":[15,15,1.9]},"line":{"s":"M7.5 2.5h9a3 3 0 0 1 3 3v13a3 3 0 0 1-3 3h-9a3 3 0 0 1-3-3v-13a3 3 0 0 1 3-3zM8.7 7h6.6","f":[[9,12.3,1],[15,12.3,1],[9,17.2,1]],"n":[15,17.2,1]}}},
  {"id":"maps","color":"#D5206E","glyph":{"s":"M20 10C20 14.993 14.461 20.193 12.601 21.799A1 1 0 0 1 11.399 21.799C9.539 20.193 4 14.993 4 10A8 8 0 0 1 20 10","n":[12,10,2.8]}},
  {"id":"translate","color":"#B12F93","glyph":{"s":"M2.5 6.3h11M11 6.3c-1 4.5-4 7.5-8 9M5.7 10c1 2 2.8 3.7 5 4.7M12 21l4.7-11 4.8 11M13.8 17.5h6","n":[8,3.3,1.4],"small":{"s":"M2.5 6.3h11M11 6.3c-1 4.5-4 7.5-8 9M12 21l4.7-11 4.8 11M13.8 18h6"}}},
  {"id":"weather","color":"#EC4196","glyph":{"s":"M12 2.5v2M12 19.5v2M2.5 12h2M19.5 12h2M5.3 5.3l1.4 1.4M17.3 17.3l1.4 1.4M5.3 18.7l1.4-1.4M17.3 6.7l1.4-1.4","n":[12,12,4.3],"line":{"s":"M12 8a4 4 0 1 0 0 8 4 4 0 1 0 0-8zM12 2V4M12 20V22M4.93 4.93L6.34 6.34M17.66 17.66L19.07 19.07M2 12H4M20 12H22M6.34 17.66L4.93 19.07M19.07 4.93L17.66 6.34","n":[12,12,2]}}},
  {"id":"games","color":"#BC1A84","glyph":{"s":"M17.32 5H6.68A4 4 0 0 0 2.702 8.59L2.685 8.742C2.604 9.416 2 14.456 2 16A3 3 0 0 0 5 19C6 19 6.5 18.5 7 18L8.414 16.586A2 2 0 0 1 9.828 16H14.172A2 2 0 0 1 15.586 16.586L17 18C17.5 18.5 18 19 19 19A3 3 0 0 0 22 16C22 14.455 21.396 9.416 21.315 8.742Q21.305 8.667 21.298 8.591A4 4 0 0 0 17.32 5M6 10.7h4M8 8.7v4","f":[[14.8,12.2,1.2]],"n":[17.7,9.4,1.2],"line":{"s":"M17.32 5H6.68A4 4 0 0 0 2.702 8.59L2.685 8.742C2.604 9.416 2 14.456 2 16A3 3 0 0 0 5 19C6 19 6.5 18.5 7 18L8.414 16.586A2 2 0 0 1 9.828 16H14.172A2 2 0 0 1 15.586 16.586L17 18C17.5 18.5 18 19 19 19A3 3 0 0 0 22 16C22 14.455 21.396 9.416 21.315 8.742Q21.305 8.667 21.298 8.591A4 4 0 0 0 17.32 5M6 10.7h4M8 8.7v4","f":[[14.8,12.2,1]],"n":[17.7,9.4,1]}}},
  {"id":"passwords","color":"#AD1E5A","glyph":{"s":"M2.586 17.414A2 2 0 0 0 2 18.828V21A1 1 0 0 0 3 22H6A1 1 0 0 0 7 21V20A1 1 0 0 1 8 19H9A1 1 0 0 0 10 18V17A1 1 0 0 1 11 16H11.172A2 2 0 0 0 12.586 15.414L13.4 14.6A6.5 6.5 0 1 0 9.4 10.6Z","n":[16.2,7.8,2]}},
  {"id":"colors","color":"#DC28A9","glyph":{"s":"M12 22A1 1 0 0 1 12 2 10 9 0 0 1 22 11 5 5 0 0 1 17 16H14.75A1.75 1.75 0 0 0 13.35 18.8L13.65 19.2A1.75 1.75 0 0 1 12.25 22Z","f":[[6.7,12.7,1.5],[8.5,7.5,1.5],[17.5,10.8,1.5]],"n":[13.7,6.5,1.8]}},
  {"id":"scanner","color":"#D42B8B","glyph":{"s":"M3 8V6a3 3 0 0 1 3-3h2M16 3h2a3 3 0 0 1 3 3v2M21 16v2a3 3 0 0 1-3 3h-2M8 21H6a3 3 0 0 1-3-3v-2","n":[12,12,3.4]}},
  {"id":"converter","color":"#DE3576","glyph":{"s":"M9 7h11.5M16.5 3l4 4-4 4M20.5 17h-17M7.5 13l-4 4 4 4","n":[4.5,7,2]}},
  {"id":"screenshots","color":"#B0278D","glyph":{"s":"M6 2.5V16a2 2 0 0 0 2 2h13.5M18 21.5V8a2 2 0 0 0-2-2H2.5","n":[12,12,2.2]}},
  {"id":"downloads","color":"#CC2475","glyph":{"s":"M3 14.5h18V18a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3zM12 3v7.5M8 7l4 4 4-4","n":[17,17.7,1.3],"line":{"s":"M3 15v4a2 2 0 0 0 2 2h14a2 2 0 0 0 2-2v-4M12 9v7M8 12l4 4 4-4","n":[12,4,2]}}},
  {"id":"timers","color":"#DD40A1","glyph":{"s":"M6.5 3h11v3.5L13 12l4.5 5.5V21h-11v-3.5L11 12 6.5 6.5zM5 3h14M5 21h14","n":[12,17.5,1.5]}},
]
