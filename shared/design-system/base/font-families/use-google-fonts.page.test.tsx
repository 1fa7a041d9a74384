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
  await render(
    <>
      <Texts fonts={['Noto Sans', 'Arial']} />
      <Texts fonts={['Noto Sans (Bold)', 'Inter']} />
    </>,
  )
  expect(links().map(({ dataset }) => dataset.googleFont)).toEqual(['Noto Sans', 'Inter'])
  const address = new URL(links()[0]?.href ?? '')
  expect([address.origin, address.pathname]).toEqual([location.origin, '/api/fonts/css2'])
  // The test's server has no fonts.
  await expect.poll(links).toEqual([])
  await render(<Texts fonts={['Inter']} />)
  expect(links()).toHaveLength(1)
})
