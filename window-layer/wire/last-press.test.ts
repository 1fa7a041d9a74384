import { expect, test } from 'vitest'
import { LastPress } from './last-press'

const FILE = 'https://acme.example/report'
const LATE = 60_000

test.for<[what: string, pays: boolean, act: (press: LastPress) => void]>([
  ['a file that comes late', true, (press) => press.answered(FILE, true, LATE)],
  [
    'a file that a redirect led to',
    true,
    (press) => {
      press.requested(`${FILE}.zip`, true, LATE)
      press.answered(`${FILE}.zip`, true, LATE)
    },
  ],
  ['a page that comes late', false, (press) => press.answered(FILE, false, LATE)],
  [
    'a file after that page',
    false,
    (press) => {
      press.answered(FILE, false, 1)
      press.requested(FILE, false, LATE)
      press.answered(FILE, true, LATE)
    },
  ],
  ['a file that nobody has asked for', false, (press) => press.answered(`${FILE}/other`, true, LATE)],
  [
    'a file for somebody who types again',
    false,
    (press) => {
      press.typed(200)
      press.answered(FILE, true, LATE)
    },
  ],
  [
    'a file for somebody who looks at another window meanwhile',
    true,
    (press) => {
      press.forget()
      press.answered(FILE, true, LATE)
    },
  ],
  [
    'a second act',
    false,
    (press) => {
      press.take(200)
      press.answered(FILE, true, LATE)
    },
  ],
])('the press that asked for a file pays for %s: %s', ([, pays, act]) => {
  const press = new LastPress()
  press.note(0)
  press.requested(FILE, false, 100)
  act(press)
  const others = press.take(LATE)
  expect([others, press.takeForFile(LATE), press.takeForFile(LATE)]).toEqual([false, pays, false])
})
