import { expect, test } from 'vitest'
import { answeredDirection, PointerTrail } from './drag-decision'

test.for([
  ['far enough', [200, 10], [0, 0], 'right'],
  ['not far enough', [100, 10], [0.3, 0], undefined],
  ['flicked', [30, 0], [0.6, 0], 'right'],
  ['flicked sideways of the answer', [30, 0], [0, 0.9], undefined],
  ['too short to be a flick', [20, 0], [2, 0], undefined],
  ['on the way back', [300, 0], [-0.1, 0], undefined],
  ['no answer there', [0, 300], [0, 1], undefined],
  ['a tie is horizontal', [-200, -200], [0, 0], 'left'],
] as const)('%s', ([, [dx, dy], [x, y], direction]) => {
  expect(answeredDirection(dx, dy, { x, y }, 480, (towards) => towards !== 'down')).toBe(direction)
})

test('the speed is that of the last tenth of a second, and a rest before letting go ends it', () => {
  const trail = new PointerTrail()
  for (let at = 0; at <= 200; at += 20) trail.add({ timeStamp: at, clientX: at < 100 ? 0 : (at - 100) * 2, clientY: 0 })
  expect(trail.velocityAt(200)).toEqual({ x: 2, y: 0 })
  expect(trail.velocityAt(500)).toEqual({ x: 0, y: 0 })
})
