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

export const CREATE_GLYPHS: readonly GlyphRow[] = [
  {"id":"docs","color":"#0682A8","glyph":{"s":"M7 2.5h7L19.5 8v11a2.5 2.5 0 0 1-2.5 2.5H7A2.5 2.5 0 0 1 4.5 19V5A2.5 2.5 0 0 1 7 2.5zM8.5 13h7M8.5 17.2h4.5","n":[9.5,8,1.8],"line":{"s":"M6 22A2 2 0 0 1 4 20V4A2 2 0 0 1 6 2H14A2.4 2.4 0 0 1 15.704 2.706L19.292 6.294A2.4 2.4 0 0 1 20 8V20A2 2 0 0 1 18 22ZM14 2V7A1 1 0 0 0 15 8H20M8 18h8","n":[10,12.5,2]}}},
  {"id":"sheets","color":"#0D84D3","glyph":{"s":"M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3h-12a3 3 0 0 1-3-3v-12a3 3 0 0 1 3-3zM3 9.3h18M3 15.3h18M9.5 9.3V21","n":[6.5,5.7,1.2],"small":{"s":"M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3h-12a3 3 0 0 1-3-3v-12a3 3 0 0 1 3-3zM3 9.5h18M9.5 3v18","n":[15.7,15.7,2]},"line":{"s":"M5 3h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-14a2 2 0 0 1 2-2zM3 9h18M9 3v18","n":[15,15,2]}}},
  {"id":"data","color":"#00759C","glyph":{"s":"M4 6c0-1.9 3.6-3.4 8-3.4s8 1.5 8 3.4v12c0 1.9-3.6 3.4-8 3.4s-8-1.5-8-3.4zM4 6c0 1.9 3.6 3.4 8 3.4s8-1.5 8-3.4","n":[12,15.3,2],"bold":{"s":"M4 6c0-1.9 3.6-3.4 8-3.4s8 1.5 8 3.4v12c0 1.9-3.6 3.4-8 3.4s-8-1.5-8-3.4zM4 7c1 1.5 4.2 2.4 8 2.4s7-0.9 8-2.4M4 13c1 1.5 4.2 2.4 8 2.4s7-0.9 8-2.4","n":[12,15.4,2]},"darkInk":false}},
  {"id":"drive","color":"#0A95E6","glyph":{"s":"M20 20A2 2 0 0 0 22 18V8A2 2 0 0 0 20 6H12.1A2 2 0 0 1 10.41 5.1L9.6 3.9A2 2 0 0 0 7.93 3H4A2 2 0 0 0 2 5V18A2 2 0 0 0 4 20Z","n":[12,13,2.2]}},
  {"id":"forms","color":"#0F8AB3","glyph":{"s":"M7 4h10a2.5 2.5 0 0 1 2.5 2.5v12.5a2.5 2.5 0 0 1-2.5 2.5h-10a2.5 2.5 0 0 1-2.5-2.5v-12.5a2.5 2.5 0 0 1 2.5-2.5zM9.5 2.8h5M13 10.5h3M13 16h3","f":[[8.8,16,1.4]],"n":[8.8,10.5,1.4],"small":{"s":"M7 4h10a2.5 2.5 0 0 1 2.5 2.5v12.5a2.5 2.5 0 0 1-2.5 2.5h-10a2.5 2.5 0 0 1-2.5-2.5v-12.5a2.5 2.5 0 0 1 2.5-2.5zM9.5 2.8h5M8.5 16.5h7","f":[],"n":[12,10.5,2.2]},"line":{"s":"M9 2h6a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM16 4H18A2 2 0 0 1 20 6V20A2 2 0 0 1 18 22H6A2 2 0 0 1 4 20V6A2 2 0 0 1 6 4H8M12 11h4M12 16h4","f":[[8,16,1]],"n":[8,11,1]}}},
  {"id":"notes","color":"#0B99DA","glyph":{"s":"M6 3h12a3 3 0 0 1 3 3v8.5L14.5 21H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3zM21 13.5h-5a2.5 2.5 0 0 0-2.5 2.5v5M12.7 8H17","n":[8,8,1.8],"line":{"s":"M5 3h14a2 2 0 0 1 2 2v10l-6 6H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM21 15h-4a2 2 0 0 0-2 2v4","n":[9,9,2]}}},
  {"id":"slides","color":"#1A76BC","glyph":{"s":"M5 3h14a2.5 2.5 0 0 1 2.5 2.5v8a2.5 2.5 0 0 1-2.5 2.5h-14a2.5 2.5 0 0 1-2.5-2.5v-8a2.5 2.5 0 0 1 2.5-2.5zM12 16v2l-4 3M12 18l4 3","n":[12,9.5,2.2],"line":{"s":"M2 3H22M21 3V14A2 2 0 0 1 19 16H5A2 2 0 0 1 3 14V3M7 21L12 16 17 21","n":[12,9.5,2]}}},
  {"id":"diagrams","color":"#0789B0","glyph":{"s":"M12 7v5M6 15.5V14a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v1.5M4.3 15.5h3.4a1.8 1.8 0 0 1 1.8 1.8v2.4a1.8 1.8 0 0 1-1.8 1.8h-3.4a1.8 1.8 0 0 1-1.8-1.8v-2.4a1.8 1.8 0 0 1 1.8-1.8zM16.3 15.5h3.4a1.8 1.8 0 0 1 1.8 1.8v2.4a1.8 1.8 0 0 1-1.8 1.8h-3.4a1.8 1.8 0 0 1-1.8-1.8v-2.4a1.8 1.8 0 0 1 1.8-1.8z","n":[12,5.4,3.2]}},
  {"id":"canvas","color":"#168BDF","glyph":{"s":"M12 2.5l7 9.5-3 5.3H8L5 12zM12 2.5V11M8 21h8","n":[12,12,2]}},
  {"id":"templates","color":"#1B87B1","glyph":{"s":"M5 3h14a2 2 0 0 1 2 2v2a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-2a2 2 0 0 1 2-2zM5 12.5h4.5a2 2 0 0 1 2 2v4.5a2 2 0 0 1-2 2h-4.5a2 2 0 0 1-2-2v-4.5a2 2 0 0 1 2-2zM15.5 13.7h5M15.5 19.8h5","n":[7.25,16.75,1.8]}},
  {"id":"backups","color":"#0586CC","glyph":{"s":"M17.5 19H9A7 7 0 1 1 15.71 10H17.5A4.5 4.5 0 1 1 17.5 19","n":[10,12.5,2.2]}},
]
