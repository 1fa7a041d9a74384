import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test } from 'vitest'
import { openOutside } from '.'

test.each([
  ['mailto:ada+home@acme.example?subject=Hi', 'Copy Address', 'ada+home@acme.example'],
  ['mailto:ada%40acme.example?to=ben@acme.example&to=', 'Copy Address', 'ada@acme.example, ben@acme.example'],
  ['mailto:?subject=Look&body=See%20https://acme.example', 'Copy Text', 'See https://acme.example'],
])('without a mail program, %s is there to be copied', async (address, button, copied) => {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  fake.onOpen = () => {
    throw new Error('Operation not supported')
  }
  fake.onDialog = () => button
  openOutside(fake.layer, address)
  await expect.poll(() => fake.clipboard).toBe(copied)
  expect(fake.dialogs).toMatchObject([{ message: 'No mail program is set up' }])
})
