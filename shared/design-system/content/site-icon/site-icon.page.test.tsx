/*
 * Draws the icon in a browser with data addresses, one that loads and one that fails, so no server
 * is needed. The tests follow the change from image to glyph, the new start for another address
 * and the wait for the network.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { SiteIcon } from '.'

const GOOD = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32"/>')}`
const BROKEN = 'data:image/png;base64,AAAA'

const image = () => document.querySelector('img')
const glyph = () => document.querySelector('svg')

test('a site without an icon has a glyph, and another one begins anew', async () => {
  // A host without a dot has no public candidates, so the given address is the only one.
  const { rerender } = await render(<SiteIcon site="intranet" iconUrl={BROKEN} size={20} />)
  await expect.poll(glyph).not.toBeNull()
  expect(glyph()?.getBoundingClientRect().width).toBe(20)
  await rerender(<SiteIcon site="intranet" iconUrl={GOOD} size={20} />)
  await expect.poll(() => image() && getComputedStyle(image() as Element).opacity).toBe('1')
})

test('an icon that fails without a network is tried again with one', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  // The first test has already put BROKEN among the failed icons, so this one needs its own
  // address.
  const address = `${BROKEN}BB`
  const { rerender } = await render(<SiteIcon iconUrl={address} />)
  await expect.poll(glyph).not.toBeNull()
  onLine.mockReturnValue(true)
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => localStorage.getItem('orvek:site-icon:failed:v1')).toContain(address)
  // The new key mounts the component afresh, so only the shared list can keep the image away.
  await rerender(<SiteIcon iconUrl={address} key="again" />)
  expect(image()).toBeNull()
})
