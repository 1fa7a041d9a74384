/*
 * Checks formThemeClasses by the three words it settles on and by the inline style of the surface.
 */
import { expect, test } from 'vitest'
import { type FormTheme, formThemeClasses } from './form-themes'

// The word "constructor" is inherited by plain objects, so that row shows that a lookup counts
// only a table's own keys.
test.for<[FormTheme | null | undefined, string, object]>([
  [undefined, 'system solid plain', {}],
  [null, 'system solid plain', {}],
  [{ font: 'constructor', button: 'pill', background: 'picture', backgroundUrl: '  ' }, 'system pill plain', {}],
  [
    { font: 'mono', background: 'picture', backgroundUrl: ' https://a.example/x") red, url("y ' },
    'mono solid picture',
    { backgroundImage: String.raw`url("https://a.example/x\") red, url(\"y")` },
  ],
])('the theme %o', ([theme, words, style]) => {
  const { font, button, background, surfaceStyle } = formThemeClasses(theme)
  expect([`${font} ${button} ${background}`, surfaceStyle]).toEqual([words, style])
})
