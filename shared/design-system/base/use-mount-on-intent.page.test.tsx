import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useMountOnIntent } from './use-mount-on-intent'

function Field() {
  const { mounted, handlers } = useMountOnIntent()
  return (
    <button type="button" {...handlers}>
      {mounted ? 'Mounted' : 'At rest'}
    </button>
  )
}

const field = page.getByRole('button')
const pass = (type: string) => field.element().dispatchEvent(new PointerEvent(type, { bubbles: true }))

test('a pointer that only passes mounts nothing; one that rests, the keyboard and a press do', async () => {
  await render(<Field />)
  pass('pointerover')
  pass('pointerout')
  await new Promise((resolve) => setTimeout(resolve, 300))
  await expect.element(field).toHaveTextContent('At rest')
  pass('pointerover')
  await expect.element(field).toHaveTextContent('Mounted')
  pass('pointerout')
  await expect.element(field).toHaveTextContent('Mounted')
})

test.for(['{Tab}', 'press'])('%s', async (how) => {
  await render(<Field />)
  if (how === 'press') pass('pointerdown')
  else await userEvent.keyboard(how)
  await expect.element(field).toHaveTextContent('Mounted')
})
