import { sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useWakeSwap } from './wake-swap'

test('the full control never takes the place of the light one in the middle of a press', async () => {
  const loaded = Promise.withResolvers<string>()
  function Control() {
    const { body, holdProps } = useWakeSwap(() => loaded.promise, true)
    return body ? (
      <p>{body}</p>
    ) : (
      <button type="button" {...holdProps}>
        {'Light'}
      </button>
    )
  }
  await render(<Control />)
  const light = page.getByRole('button', { name: 'Light' })
  sendPointer(light, 'pointerdown')
  loaded.resolve('Full')
  await expect.element(light).toBeVisible()
  sendPointer(light, 'pointerup')
  await expect.element(page.getByText('Full')).toBeVisible()
})
