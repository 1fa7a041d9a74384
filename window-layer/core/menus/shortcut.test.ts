import { expect, test } from 'vitest'
import { isPressed, parseShortcut } from './shortcut'

test.for([
  ['CmdOrCtrl+J', 'linux', { key: 'J', control: true }, true],
  ['CmdOrCtrl+J', 'linux', { key: 'J', control: true, shift: true }, false],
  ['CmdOrCtrl+J', 'linux', { key: 'j', meta: true }, false],
  ['CmdOrCtrl+J', 'darwin', { key: 'j', meta: true }, true],
  ['CmdOrCtrl+Shift+R', 'linux', { key: 'r', control: true }, false],
  ['CmdOrCtrl+Plus', 'linux', { key: '+', control: true, shift: true }, true],
  ['CmdOrCtrl++', 'linux', { key: '=', control: true }, true],
  ['CmdOrCtrl+1', 'linux', { key: '1', control: true, shift: true }, true],
  ['CmdOrCtrl+1', 'linux', { key: '!', control: true, shift: true }, false],
  ['F11', 'linux', { key: 'F11' }, true],
] as const)('%s on %s, with %o pressed', ([shortcut, system, pressed, matches]) => {
  const press = {
    type: 'keyDown',
    repeated: false,
    control: false,
    meta: false,
    shift: false,
    alt: false,
    ...pressed,
  } as const
  expect(isPressed(parseShortcut(shortcut, system), press)).toBe(matches)
})
