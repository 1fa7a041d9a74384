import { expect, onTestFinished, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { useGoogleFonts } from '.'

function Texts({ fonts }: { fonts: readonly string[] }) {
  useGoogleFonts(fonts)
  return null
}

const links = () => [...document.head.querySelectorAll<HTMLLinkElement>('link[data-google-font]')]

test('a family has one sheet in the page, and one that failed is asked for again', async () => {
  onTestFinished(() => {
    for (const link of links()) link.remove()
  })
  // The test's server has no fonts. Each failure is held back until the sheets have been looked at.
  const failed: EventTarget[] = []
  const hold = (event: Event) => {
    if (!(event.target instanceof HTMLLinkElement)) return
    event.stopImmediatePropagation()
    failed.push(event.target)
  }
  window.addEventListener('error', hold, true)
  await render(
    <>
      <Texts fonts={['Noto Sans', 'Arial']} />
      <Texts fonts={['Noto Sans (Bold)', 'Inter']} />
    </>,
  )
  expect(links().map(({ dataset }) => dataset.googleFont)).toEqual(['Noto Sans', 'Inter'])
  const address = new URL(links()[0]?.href ?? '')
  expect([address.origin, address.pathname]).toEqual([location.origin, '/api/fonts/css2'])
  await expect.poll(() => failed).toHaveLength(2)
  window.removeEventListener('error', hold, true)
  for (const link of failed) link.dispatchEvent(new Event('error'))
  await expect.poll(links).toEqual([])
  await render(<Texts fonts={['Inter']} />)
  expect(links()).toHaveLength(1)
})
