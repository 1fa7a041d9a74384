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

export const GROW_GLYPHS: readonly GlyphRow[] = [
  {"id":"marketing","color":"#4F8F09","glyph":{"s":"M11 6A13 13 0 0 0 19.4 3.2 1 1 0 0 1 21 4V16A1 1 0 0 1 19.4 16.8 13 13 0 0 0 11 14H5A2 2 0 0 1 3 12V8A2 2 0 0 1 5 6ZM7.3 14l1.7 6.3","n":[16.3,10,1.9]}},
  {"id":"crm","color":"#0D9B59","glyph":{"s":"M2.5 21v-1a6 6 0 0 1 6-6h2.6a6 6 0 0 1 6 6v1zM19.3 6.5v5M16.8 9h5","n":[9.8,7,4.2],"line":{"s":"M3 21v-1a6 6 0 0 1 6-6h2a6 6 0 0 1 6 6v1M19 6v6M16 9h6M10 3.7a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 1 0 0-5.6z","n":[10,6.5,2]}}},
  {"id":"website","color":"#089670","glyph":{"s":"M12 2.3a9.7 9.7 0 1 0 0 19.4 9.7 9.7 0 1 0 0-19.4zM2.3 12h19.4M12 2.3a13.5 13.5 0 0 0 0 19.4 13.5 13.5 0 0 0 0-19.4z","n":[12,12,1.8],"small":{"s":"M12 2.3a9.7 9.7 0 1 0 0 19.4 9.7 9.7 0 1 0 0-19.4zM2.3 12h19.4M12 2.3a13 13 0 0 0 0 19.4 13 13 0 0 0 0-19.4z","n":[12,12,1.2]}}},
  {"id":"podcasts","color":"#289536","glyph":{"s":"M12 2.5h0a3.5 3.5 0 0 1 3.5 3.5v5a3.5 3.5 0 0 1-3.5 3.5h0a3.5 3.5 0 0 1-3.5-3.5v-5a3.5 3.5 0 0 1 3.5-3.5zM4.8 11a7.2 7.2 0 0 0 14.4 0M12 18.2v3.3","n":[12,6.3,1.4],"line":{"s":"M12 2.5h0a3.5 3.5 0 0 1 3.5 3.5v5a3.5 3.5 0 0 1-3.5 3.5h0a3.5 3.5 0 0 1-3.5-3.5v-5a3.5 3.5 0 0 1 3.5-3.5zM4.8 11a7.2 7.2 0 0 0 14.4 0M12 18.2v3.3","n":[12,6.5,1]}}},
  {"id":"analytics","color":"#199A4F","glyph":{"s":"M5 21v-6M12 21V9M19 21V3","n":[5,9.5,2],"bold":{"s":"M4.2 14.5h1.8a1.2 1.2 0 0 1 1.2 1.2v4.1a1.2 1.2 0 0 1-1.2 1.2h-1.8a1.2 1.2 0 0 1-1.2-1.2v-4.1a1.2 1.2 0 0 1 1.2-1.2zM11.1 9h1.8a1.2 1.2 0 0 1 1.2 1.2v9.6a1.2 1.2 0 0 1-1.2 1.2h-1.8a1.2 1.2 0 0 1-1.2-1.2v-9.6a1.2 1.2 0 0 1 1.2-1.2zM18 3h1.8a1.2 1.2 0 0 1 1.2 1.2v15.6a1.2 1.2 0 0 1-1.2 1.2h-1.8a1.2 1.2 0 0 1-1.2-1.2v-15.6a1.2 1.2 0 0 1 1.2-1.2z","n":[5.1,9.8,2.2]}}},
  {"id":"launches","color":"#418F19","glyph":{"s":"M9 12a22 22 0 0 1 2-3.95A12.88 12.88 0 0 1 22 2c0 2.72-0.78 7.5-6 11a22.4 22.4 0 0 1-4 2zM6.5 11.5H3.3c0.5-2.5 2-4.3 5.2-4zM12.5 17.5v3.2c2.5-0.5 4.3-2 4-5.2zM4.5 16.5C3 17.76 2.5 21.5 2.5 21.5 2.5 21.5 6.24 21 7.5 19.5 8.21 18.66 8.2 17.37 7.41 16.59A2.18 2.18 0 0 0 4.5 16.5","n":[16,8,1.8],"line":{"s":"M12 15V20C12 20 15.03 19.45 16 18 17.08 16.38 16 13 16 13M4.5 16.5C3 17.76 2.5 21.5 2.5 21.5 2.5 21.5 6.24 21 7.5 19.5 8.21 18.66 8.2 17.37 7.41 16.59A2.18 2.18 0 0 0 4.5 16.5M9 12A22 22 0 0 1 11 8.05 12.88 12.88 0 0 1 22 2C22 4.72 21.22 9.5 16 13A22.4 22.4 0 0 1 12 15ZM9 12H4C4 12 4.55 8.97 6 8 7.62 6.92 11 8.05 11 8.05","n":[16.2,7.8,1.3]}}},
  {"id":"seo","color":"#086946","glyph":{"s":"M2.5 18l6-6.5 4 4L19 8","n":[19.7,7.2,2.6]}},
  {"id":"social","color":"#24A34A","glyph":{"s":"M2 9.5A5.5 5.5 0 0 1 11.591 5.824 0.56 0.56 0 0 0 12.409 5.824 5.49 5.49 0 0 1 22 9.5C22 11.79 20.5 13.5 19 15L13.508 20.313A2 2 0 0 1 10.508 20.332L5 15C3.5 13.5 2 11.8 2 9.5","n":[16.3,9.5,1.8]}},
  {"id":"store","color":"#0A9E7E","glyph":{"s":"M5.5 6.5h16l-1.7 7.4a2 2 0 0 1-2 1.6H9a2 2 0 0 1-2-1.6zM2.5 3.5h2.4l1.3 4","f":[[9,19.5,1.9]],"n":[17.7,19.5,1.9]}},
  {"id":"offers","color":"#368F28","glyph":{"s":"M12.586 2.586A2 2 0 0 0 11.172 2H4A2 2 0 0 0 2 4V11.172A2 2 0 0 0 2.586 12.586L11.29 21.29A2.426 2.426 0 0 0 14.71 21.29L21.29 14.71A2.426 2.426 0 0 0 21.29 11.29Z","n":[7.7,7.7,2]}},
  {"id":"reviews","color":"#52980B","glyph":{"s":"M11.525 2.295A0.53 0.53 0 0 1 12.475 2.295L14.785 6.974A2.12 2.12 0 0 0 16.38 8.134L21.546 8.89A0.53 0.53 0 0 1 21.84 9.794L18.104 13.432A2.12 2.12 0 0 0 17.493 15.31L18.375 20.45A0.53 0.53 0 0 1 17.604 21.01L12.986 18.582A2.12 2.12 0 0 0 11.013 18.582L6.396 21.01A0.53 0.53 0 0 1 5.626 20.45L6.507 15.311A2.12 2.12 0 0 0 5.896 13.432L2.16 9.795A0.53 0.53 0 0 1 2.454 8.889L7.619 8.134A2.12 2.12 0 0 0 9.216 6.974Z","n":[12,12.3,1.8]}},
  {"id":"events","color":"#0D6938","glyph":{"s":"M2 9A3 3 0 0 1 2 15V17A2 2 0 0 0 4 19H20A2 2 0 0 0 22 17V15A3 3 0 0 1 22 9V7A2 2 0 0 0 20 5H4A2 2 0 0 0 2 7ZM15.3 5v2.3M15.3 11.2v1.6M15.3 16.7V19","n":[9.7,12,1.8]}},
  {"id":"leads","color":"#16A273","glyph":{"s":"M3.5 3h17v2l-6.2 6.5V15H9.7v-3.5L3.5 5z","n":[12,19.7,2.2]}},
]
