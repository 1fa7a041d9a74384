import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { copiesOnPlatform } from '../testing/start-copy'

const { withAda, restart } = copiesOnPlatform()

test('after an update’s restart the same windows are open, signed in, and only after that', async () => {
  const copy = await withAda(['order-desk', 'field-notes', 'handbook'])
  await copy.close(copy.window('handbook'))
  await copy.focus('order-desk')
  copy.fake.updates.emit('restarting')
  const updated = await restart(copy)
  expect(updated.titles().sort()).toEqual(['Field Notes', 'My Orvek', 'Order Desk'])
  expect(updated.shows('field-notes')).toBe(`field-notes as ${DEMO_PEOPLE.ada.email}`)
  expect(updated.window('order-desk').isFocused()).toBe(true)
  expect((await restart(updated)).titles()).toEqual(['My Orvek', 'Order Desk'])
})
