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

export const CONNECT_GLYPHS: readonly GlyphRow[] = [
  {"id":"messages","color":"#F74870","glyph":{"s":"M5 3h9a2.5 2.5 0 0 1 2.5 2.5v6A2.5 2.5 0 0 1 14 14H7l-4.5 3.5v-12A2.5 2.5 0 0 1 5 3zM20.3 9a2 2 0 0 1 1 1.7V21l-4-3H11a2 2 0 0 1-1.3-0.5","n":[9.5,8.5,2]}},
  {"id":"meet","color":"#E93541","glyph":{"s":"M5 5.5h7.5a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3h-7.5a3 3 0 0 1-3-3v-7a3 3 0 0 1 3-3zM18 10.3l4-2.8v9l-4-2.8z","n":[8.75,12,2.2],"line":{"s":"M16 13L21.223 16.482A0.5 0.5 0 0 0 22 16.066V7.87A0.5 0.5 0 0 0 21.248 7.438L16 10.5M4 6h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-10a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2z","n":[9,12,2]}}},
  {"id":"mail","color":"#EC4B3C","glyph":{"s":"M5.5 4.5h13a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3h-13a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3zM2.5 7.3l9.5 6 9.5-6","n":[12,13.2,2],"line":{"s":"M22 7L13.009 12.727A2 2 0 0 1 11 12.727L2 7M4 4h16a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2h-16a2 2 0 0 1-2-2v-12a2 2 0 0 1 2-2z","n":[12,13,2]}}},
  {"id":"calls","color":"#DA1B54","glyph":{"s":"M13.832 16.568A1 1 0 0 0 15.045 16.265L15.4 15.8A2 2 0 0 1 17 15H20A2 2 0 0 1 22 17V20A2 2 0 0 1 20 22 18 18 0 0 1 2 4 2 2 0 0 1 4 2H7A2 2 0 0 1 9 4V7A2 2 0 0 1 8.2 8.6L7.732 8.951A1 1 0 0 0 7.44 10.184 14 14 0 0 0 13.832 16.568","n":[17.5,6.5,2.2]}},
  {"id":"contacts","color":"#EF4861","glyph":{"s":"M7 2.5h10a3 3 0 0 1 3 3v13a3 3 0 0 1-3 3h-10a3 3 0 0 1-3-3v-13a3 3 0 0 1 3-3zM8 17.3c0.6-1.8 2-2.6 4-2.6s3.4 0.8 4 2.6","n":[12,9.2,2.5]}},
  {"id":"community","color":"#DC2E28","glyph":{"s":"M16 8v5a2.75 2.75 0 0 0 5.5 0v-1a9.5 9.5 0 1 0-3.8 7.6M12 8a4 4 0 1 0 0 8 4 4 0 1 0 0-8z","n":[12,12,1.2]}},
  {"id":"broadcasts","color":"#ED316F","glyph":{"s":"M10.03 15.76A3 3 0 0 0 8.23 13.96L2.52 11.88A1 1 0 0 1 2.62 10.08L19.62 3.08A1 1 0 0 1 20.92 4.38L13.92 21.38A1 1 0 0 1 12.06 21.34ZM14.5 9.5l-5.2 5.2","n":[4.5,19.5,1.8]}},
  {"id":"support","color":"#DE2147","glyph":{"s":"M4.5 13v-2.5a7.5 7.5 0 0 1 15 0v6a4 4 0 0 1-4 4H13M4.5 10.5h1a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-1a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2zM18.5 10.5h1a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-1a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2z","n":[12.3,20.3,2]}},
]
