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

export const KNOW_GLYPHS: readonly GlyphRow[] = [
  {"id":"memory","color":"#9749D7","glyph":{"s":"M12 5a3.2 3.2 0 0 0-6.2 0.8A4 4 0 0 0 3.5 11.5a4 4 0 0 0 1 6A4 4 0 0 0 12 19a4 4 0 0 0 7.5-1.5 4 4 0 0 0 1-6 4 4 0 0 0-2.3-5.7A3.2 3.2 0 0 0 12 5zM12 4.5v15M7.3 9.3C7.7 11 9.5 12 12 12s4.3 1 4.7 2.7","n":[12,12,1.8],"small":{"s":"M12 5a3.2 3.2 0 0 0-6.2 0.8A4 4 0 0 0 3.5 11.5a4 4 0 0 0 1 6A4 4 0 0 0 12 19a4 4 0 0 0 7.5-1.5 4 4 0 0 0 1-6 4 4 0 0 0-2.3-5.7A3.2 3.2 0 0 0 12 5zM12 4.5v15","n":[12,12,2.4]}}},
  {"id":"research","color":"#AC2BD4","glyph":{"s":"M4.2 4.2A11.04 5 45 0 1 19.8 19.8 11.04 5 45 0 1 4.2 4.2zM19.8 4.2A11.04 5-45 0 1 4.2 19.8 11.04 5-45 0 1 19.8 4.2z","n":[12,12,2]}},
  {"id":"search","color":"#A650E7","glyph":{"s":"M10.5 3.3a7.2 7.2 0 1 0 0 14.4 7.2 7.2 0 1 0 0-14.4zM16 16l5 5","n":[10.5,10.5,2.2]}},
  {"id":"education","color":"#A62DB4","glyph":{"s":"M12 3.5l10 5.2-10 5.2L2 8.7zM6 13.8l6 3.1 6-3.1v3.5c0 1.7-2.7 3.2-6 3.2s-6-1.5-6-3.2zM21.4 9V14","n":[21.4,15.3,1.5],"line":{"s":"M21.42 10.922A1 1 0 0 0 21.401 9.084L12.83 5.18A2 2 0 0 0 11.17 5.18L2.6 9.08A1 1 0 0 0 2.6 10.912L11.17 14.82A2 2 0 0 0 12.83 14.82ZM22 10V16M6 12.5V16A6 3 0 0 0 18 16V12.5","n":[22,16,1.5]}}},
  {"id":"transcripts","color":"#A243D6","glyph":{"s":"M5.5 4.5h13a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM11.5 9.7h6M6.7 14.7h5.5M16 14.7h1.5","n":[7.3,9.7,1.6],"small":{"s":"M5.5 4.5h13a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM13 9.5h4.5M6.5 15h11","n":[7.7,9.5,2]},"line":{"s":"M5.5 4.5h13a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM11.5 9.7h6M6.7 14.7h5.5M16 14.7h1.5","n":[7,9.7,1.3]}}},
  {"id":"library","color":"#832FBC","glyph":{"s":"M20.001 19A2 2 0 0 0 22 17V5A2 2 0 0 0 20.001 3L16 3.002A5 5 0 0 0 12 5 5 5 0 0 0 8 3H4A2 2 0 0 0 2 5V17A2 2 0 0 0 3.999 19H8A5 5 0 0 1 12 21 5 5 0 0 1 16 19ZM12 4v17","n":[17.3,8.5,1.8]}},
  {"id":"knowledge-graph","color":"#BF3AD9","glyph":{"s":"M12 12.5V4M12 12.5l8-2.6M12 12.5l5 6.9M12 12.5l-5 6.9M12 12.5L4 9.9","f":[[12,4,2.3],[20,9.9,2.3],[17,19.4,2.3],[7,19.4,2.3],[4,9.9,2.3]],"n":[12,12.5,3.4],"line":{"s":"M12 2.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 1 0 0-5zM4.5 16a2.5 2.5 0 1 0 0 5 2.5 2.5 0 1 0 0-5zM19.5 16a2.5 2.5 0 1 0 0 5 2.5 2.5 0 1 0 0-5zM12 7.5v6l-5.4 3.6M12 13.5l5.4 3.6","n":[12,13.5,2]}}},
  {"id":"bookmarks","color":"#9B49DF","glyph":{"s":"M17 3A2 2 0 0 1 19 5V20A1 1 0 0 1 17.504 20.868L12.992 18.29A2 2 0 0 0 11.008 18.29L6.496 20.868A1 1 0 0 1 5 20V5A2 2 0 0 1 7 3Z","n":[12,9.5,2.2]}},
  {"id":"flashcards","color":"#C038C7","glyph":{"s":"M5 8h10a2.5 2.5 0 0 1 2.5 2.5v7.5a2.5 2.5 0 0 1-2.5 2.5h-10a2.5 2.5 0 0 1-2.5-2.5v-7.5a2.5 2.5 0 0 1 2.5-2.5zM7 4.2h11a3.3 3.3 0 0 1 3.3 3.3V16","n":[10,14.25,2.2]}},
  {"id":"news","color":"#A82CDD","glyph":{"s":"M4.5 11a8.5 8.5 0 0 1 8.5 8.5M4.5 4A15.5 15.5 0 0 1 20 19.5","n":[5.8,18.2,2.4]}},
  {"id":"quizzes","color":"#BC51D6","glyph":{"s":"M12 2.3a9.7 9.7 0 1 0 0 19.4 9.7 9.7 0 1 0 0-19.4zM9 9.3a3 3 0 1 1 4.3 2.7c-0.8 0.4-1.3 0.7-1.3 1.4","n":[12,17.2,1.3],"line":{"s":"M12 2.3a9.7 9.7 0 1 0 0 19.4 9.7 9.7 0 1 0 0-19.4zM9 9.3a3 3 0 1 1 4.3 2.7c-0.8 0.4-1.3 0.7-1.3 1.4","n":[12,17,1]}}},
]
