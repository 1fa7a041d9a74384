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

export const INTELLIGENCE_GLYPHS: readonly GlyphRow[] = [
  {"id":"intelligence","color":"#5A4BF2","glyph":{"s":"","f":[[4,4,1.5],[20,4,1.5],[4,20,1.5],[20,20,1.5],[12,4,2.5],[20,12,2.5],[12,20,2.5],[4,12,2.5]],"n":[12,12,4.3],"small":{"s":"","f":[[12,4,2.5],[20,12,2.5],[12,20,2.5],[4,12,2.5]],"n":[12,12,3.4]},"bold":{"s":"","f":[[4,4,1.5],[20,4,1.5],[4,20,1.5],[20,20,1.5],[12,4,2.5],[20,12,2.5],[12,20,2.5],[4,12,2.5]],"n":[12,12,4.3]},"line":{"s":"M7 3h10a4 4 0 0 1 4 4v10a4 4 0 0 1-4 4h-10a4 4 0 0 1-4-4v-10a4 4 0 0 1 4-4z","f":[[7.5,7.5,1],[16.5,7.5,1],[7.5,16.5,1],[16.5,16.5,1]],"n":[12,12,2]}}},
  {"id":"agents","color":"#674CF0","glyph":{"s":"M8.5 8.5h7a4 4 0 0 1 4 4v4.5a4 4 0 0 1-4 4h-7a4 4 0 0 1-4-4v-4.5a4 4 0 0 1 4-4zM12 8.5V5M1.6 13.3v3M22.4 13.3v3","f":[[9,14.5,1.6],[15,14.5,1.6]],"n":[12,4,2],"small":{"s":"M7 8.5h10a4 4 0 0 1 4 4v4.5a4 4 0 0 1-4 4h-10a4 4 0 0 1-4-4v-4.5a4 4 0 0 1 4-4zM12 8.5V5","f":[[8.3,14.7,2],[15.7,14.7,2]]},"line":{"s":"M7 9h10a3 3 0 0 1 3 3v6a3 3 0 0 1-3 3h-10a3 3 0 0 1-3-3v-6a3 3 0 0 1 3-3zM12 9V5M2 15h2M20 15h2M9 14v2M15 14v2","n":[12,4,2]}}},
  {"id":"chat","color":"#3F63F3","glyph":{"s":"M2.992 16.342A2 2 0 0 1 3.086 17.509L2.021 20.799A1 1 0 0 0 3.257 21.967L6.67 20.969A2 2 0 0 1 7.769 21.061 10 10 0 1 0 2.992 16.342","f":[[7.2,12,1.4],[16.8,12,1.4]],"n":[12,12,1.8],"line":{"s":"M2.992 16.342A2 2 0 0 1 3.086 17.509L2.021 20.799A1 1 0 0 0 3.257 21.967L6.67 20.969A2 2 0 0 1 7.769 21.061 10 10 0 1 0 2.992 16.342","f":[[7,12,1],[17,12,1]],"n":[12,12,2]}}},
  {"id":"applets","color":"#655DED","glyph":{"s":"M5.2 3h3a2.2 2.2 0 0 1 2.2 2.2v3a2.2 2.2 0 0 1-2.2 2.2h-3a2.2 2.2 0 0 1-2.2-2.2v-3a2.2 2.2 0 0 1 2.2-2.2zM5.2 13.6h3a2.2 2.2 0 0 1 2.2 2.2v3a2.2 2.2 0 0 1-2.2 2.2h-3a2.2 2.2 0 0 1-2.2-2.2v-3a2.2 2.2 0 0 1 2.2-2.2zM15.8 13.6h3a2.2 2.2 0 0 1 2.2 2.2v3a2.2 2.2 0 0 1-2.2 2.2h-3a2.2 2.2 0 0 1-2.2-2.2v-3a2.2 2.2 0 0 1 2.2-2.2zM17.3 2.2l4.5 4.5-4.5 4.5-4.5-4.5z","n":[17.3,6.7,1.4],"line":{"s":"M4.5 3h4a1.5 1.5 0 0 1 1.5 1.5v4a1.5 1.5 0 0 1-1.5 1.5h-4a1.5 1.5 0 0 1-1.5-1.5v-4a1.5 1.5 0 0 1 1.5-1.5zM4.5 14h4a1.5 1.5 0 0 1 1.5 1.5v4a1.5 1.5 0 0 1-1.5 1.5h-4a1.5 1.5 0 0 1-1.5-1.5v-4a1.5 1.5 0 0 1 1.5-1.5zM15.5 14h4a1.5 1.5 0 0 1 1.5 1.5v4a1.5 1.5 0 0 1-1.5 1.5h-4a1.5 1.5 0 0 1-1.5-1.5v-4a1.5 1.5 0 0 1 1.5-1.5z","n":[17.5,6.5,2]}}},
  {"id":"workflows","color":"#7749E9","glyph":{"s":"M5.2 3h3.6a2.2 2.2 0 0 1 2.2 2.2v3.6a2.2 2.2 0 0 1-2.2 2.2h-3.6a2.2 2.2 0 0 1-2.2-2.2v-3.6a2.2 2.2 0 0 1 2.2-2.2zM15.2 13h3.6a2.2 2.2 0 0 1 2.2 2.2v3.6a2.2 2.2 0 0 1-2.2 2.2h-3.6a2.2 2.2 0 0 1-2.2-2.2v-3.6a2.2 2.2 0 0 1 2.2-2.2zM7 11v3a3 3 0 0 0 3 3h3M11 7h5","n":[18,7,2.6],"line":{"s":"M5 3h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2zM7 11V15A2 2 0 0 0 9 17H13M15 13h4a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2z","n":[17,7,2]}}},
  {"id":"decisions","color":"#4846D3","glyph":{"s":"M12 19v-6L4.5 4.5M12 13l7.5-8.5M4 9.5V4h5.5M20 9.5V4h-5.5","n":[12,19.5,2.2]}},
  {"id":"mandates","color":"#5A68ED","glyph":{"s":"M12 2.2a6.6 6.6 0 1 0 0 13.2 6.6 6.6 0 1 0 0-13.2zM7.8 17.6V22l4.2-2 4.2 2v-4.4a9.8 9.8 0 0 1-8.4 0z","n":[12,8.8,2.6],"line":{"s":"M15.477 12.89L16.992 21.416A0.5 0.5 0 0 1 16.182 21.886L12.602 19.199A1 1 0 0 0 11.405 19.199L7.819 21.885A0.5 0.5 0 0 1 7.009 21.416L8.523 12.89M12 2a6 6 0 1 0 0 12 6 6 0 1 0 0-12z","n":[12,8,2]}}},
  {"id":"connectors","color":"#6B47E1","glyph":{"s":"M5.5 7.5h13V12a5 5 0 0 1-5 5h-3a5 5 0 0 1-5-5zM9 2.8v4.7M15 2.8v4.7M12 17v4.2","n":[12,12,1.9],"line":{"s":"M12 22V17M15 8V2M17 8A1 1 0 0 1 18 9V13A4 4 0 0 1 14 17H10A4 4 0 0 1 6 13V9A1 1 0 0 1 7 8ZM9 8V2","n":[12,12.5,2]}}},
  {"id":"code","color":"#3359E1","glyph":{"s":"M8 6l-6 6 6 6M16 6l6 6-6 6","n":[12,12,2.2]}},
  {"id":"artifacts","color":"#7466F0","glyph":{"s":"M12 2.5l8.5 4.75v9.5L12 21.5l-8.5-4.75v-9.5zM3.5 7.25L12 12l8.5-4.75M12 12v9.5","n":[12,12,2],"line":{"s":"M21 8A2 2 0 0 0 20 6.27L13 2.27A2 2 0 0 0 11 2.27L4 6.27A2 2 0 0 0 3 8V16A2 2 0 0 0 4 17.73L11 21.73A2 2 0 0 0 13 21.73L20 17.73A2 2 0 0 0 21 16ZM3.3 7L12 12 20.7 7M12 22V12","n":[12,12,2]}}},
  {"id":"make","color":"#8251F6","glyph":{"s":"M15.5 2.5c0.6 3.9 2.1 5.4 6 6-3.9 0.6-5.4 2.1-6 6-0.6-3.9-2.1-5.4-6-6 3.9-0.6 5.4-2.1 6-6zM3.5 20.5l7.3-7.3","f":[[5.5,5.5,1.4]],"n":[18.5,18.8,1.8]}},
  {"id":"prompts","color":"#4558D9","glyph":{"s":"M6 4h12a3.5 3.5 0 0 1 3.5 3.5v9a3.5 3.5 0 0 1-3.5 3.5h-12a3.5 3.5 0 0 1-3.5-3.5v-9a3.5 3.5 0 0 1 3.5-3.5zM7 9l3.5 3L7 15","n":[15.8,14.3,1.8]}},
  {"id":"skills","color":"#7D5FF1","glyph":{"s":"M4.5 8h2.7a2.9 2.9 0 1 1 4.6 0h2.7A1.5 1.5 0 0 1 16 9.5v2.7a2.9 2.9 0 1 1 0 4.6v2.7a1.5 1.5 0 0 1-1.5 1.5h-10A1.5 1.5 0 0 1 3 19.5v-10A1.5 1.5 0 0 1 4.5 8z","n":[9.5,14.5,2.2]}},
  {"id":"automations","color":"#5055F2","glyph":{"s":"M15.914 4A1.5 1.5 0 0 0 13.44 2.439L4.44 11.439A1.5 1.5 0 0 0 5.5 14H9.502A0.5 0.5 0 0 1 9.973 14.666L8.086 20A1.5 1.5 0 0 0 10.561 21.56L19.561 12.56A1.5 1.5 0 0 0 18.5 10H14.503A0.5 0.5 0 0 1 14.031 9.333Z","n":[19.3,19.3,1.8]}},
  {"id":"triggers","color":"#6C45D9","glyph":{"s":"M6 12l12-6.5M6 12l12 6.5","f":[[18.5,5.3,3],[18.5,18.7,3]],"n":[6,12,3.6],"line":{"s":"M18 2.5a3 3 0 1 0 0 6 3 3 0 1 0 0-6zM18 15.5a3 3 0 1 0 0 6 3 3 0 1 0 0-6zM5 12l10.3-5.2M5 12l10.3 5.2","n":[5,12,2]}}},
  {"id":"evaluations","color":"#4F6CEE","glyph":{"s":"M9.5 3h5v6l5.3 9.6a1.6 1.6 0 0 1-1.4 2.4H5.6a1.6 1.6 0 0 1-1.4-2.4L9.5 9zM8 3h8","f":[[13,12.7,1]],"n":[10.7,16.8,1.8],"line":{"s":"M14 2V8A2 2 0 0 0 14.245 8.96L19.755 19.04A2 2 0 0 1 18 22H6A2 2 0 0 1 4.245 19.04L9.755 8.96A2 2 0 0 0 10 8V2M8.5 2H15.5","n":[12,17,2]}}},
  {"id":"voice","color":"#604BE7","glyph":{"s":"M3 10v4M7.5 6v12M16.5 6v12M21 10v4M12 3v4M12 17v4","n":[12,12,2],"small":{"s":"M5 8v8M19 8v8M12 3v18"}}},
  {"id":"vision","color":"#5A72F6","glyph":{"s":"M2 12c2-4.7 5.5-7.3 10-7.3s8 2.6 10 7.3c-2 4.7-5.5 7.3-10 7.3S4 16.7 2 12zM12 8.1a3.9 3.9 0 1 0 0 7.8 3.9 3.9 0 1 0 0-7.8z","n":[12,12,1.8],"line":{"s":"M2.062 12.348A1 1 0 0 1 2.062 11.652 10.75 10.75 0 0 1 21.938 11.652 1 1 0 0 1 21.938 12.348 10.75 10.75 0 0 1 2.062 12.348","n":[12,12,2]}}},
  {"id":"context","color":"#7751EC","glyph":{"s":"M12 2.5l9.5 5-9.5 5-9.5-5zM3 12.2l9 4.7 9-4.7M3 16.7l9 4.7 9-4.7","n":[12,7.5,1.8]}},
  {"id":"guardrails","color":"#4953DF","glyph":{"s":"M20 13C20 18 16.5 20.5 12.34 21.95A1 1 0 0 1 11.67 21.94C7.5 20.5 4 18 4 13V6A1 1 0 0 1 5 5C7 5 9.5 3.8 11.24 2.28A1.17 1.17 0 0 1 12.76 2.28C14.51 3.81 17 5 19 5A1 1 0 0 1 20 6ZM12 11v4.5","n":[12,10.3,2.2]}},
]
