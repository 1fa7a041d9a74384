/*
 * Renders two components with overlapping font lists and checks that the head holds one sheet link
 * for each family to load. Both loads then fail when the test says so, the links go, and a later
 * render asks again.
 */
import { expect, onTestFinished, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { useGoogleFonts } from '.'

function Texts({ fonts }: { fonts: readonly string[] }) {
  useGoogleFonts(fonts)
  return null
}

const links = () => [...document.head.querySelectorAll<HTMLLinkElement>('link[data-google-font]')]

test('a family has one sheet in the page, and one that failed is asked for again', async () => {
  // The test's server has no fonts. Each failure is held back, and the test says itself when a sheet has failed.
  const failed: EventTarget[] = []
  const hold = (event: Event) => {
    // Lets the untrusted events dispatched below through to the link's own onerror.
    if (!event.isTrusted || !(event.target instanceof HTMLLinkElement)) return
    event.stopImmediatePropagation()
    failed.push(event.target)
  }
  // A link's error event does not bubble, so the window can hold it back only while capturing,
  // before the link hears it.
  window.addEventListener('error', hold, true)
  onTestFinished(() => {
    window.removeEventListener('error', hold, true)
    for (const link of links()) link.remove()
  })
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
  for (const link of failed) link.dispatchEvent(new Event('error'))
  expect(links()).toEqual([])
  await render(<Texts fonts={['Inter']} />)
  expect(links()).toHaveLength(1)
})
