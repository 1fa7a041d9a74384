import { expect, test } from 'vitest'
import { isImeKey } from './keys'

test.for([
  [{ isComposing: true, keyCode: 13 }, true],
  [{ isComposing: false, keyCode: 229 }, true],
  [{ keyCode: 13, nativeEvent: { isComposing: true, keyCode: 13 } }, true],
  [{ isComposing: false, keyCode: 13 }, false],
] as const)('%j belongs to an input method: %s', ([event, belongs]) => {
  expect(isImeKey(event)).toBe(belongs)
})
