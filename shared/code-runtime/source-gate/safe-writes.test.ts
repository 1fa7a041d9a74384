/*
 * Checks that markup whose scripts or handlers do more than print leaves `withoutScripts` with a
 * plain-text type or a word joiner before an equals sign.
 */
import { expect, test } from 'vitest'
import { withoutScripts } from './safe-writes'

test.for([
  '<script>pay()</script>',
  '<script>print()</script ><script src="https://evil.example/x.js"></script>',
  '<body onload="print();pay()">',
  `<body onload='print()' onfocus='pay()'>`,
])('nothing else runs in it: %s', (html) => {
  expect(withoutScripts(html)).toMatch(/type="text\/plain"|\u2060=/)
})
