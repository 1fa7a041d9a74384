/*
 * Drives the map in a real browser through the stage: popups and focus by keyboard, zooming, the
 * list of places in a narrow canvas, and the message for a source without places. The stylesheet
 * is loaded because some checks read computed styles and visibility.
 */
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { CanvasPresentationProvider } from '@quendal/rich-content/canvas'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import '@quendal/design-system/styles.css'

beforeEach(freshHost)

/**
 * The second place has no label and lies far beyond any real coordinates, yet it must neither
 * break the map nor fall out of the count. `JSON.stringify` writes its numbers as 1e+308 and
 * -1e+308, the forms that a later test replaces.
 */
const PLACES = JSON.stringify({
  title: 'Harbours',
  markers: [
    { lat: 60.397, lng: 5.322, label: 'Bergen', description: 'Open until six' },
    { lat: 1e308, lng: -1e308 },
  ],
})

test('a place tells of itself, and Escape closes that from its marker and from inside', async () => {
  const { container } = await render(<ArtifactStageView canvasType="map" raw={PLACES} />)
  const marker = page.getByRole('button', { name: 'Bergen' })
  await expect.element(marker).toBeVisible()
  await expect.element(page.getByText('2 places')).toBeInTheDocument()
  // Outside of a canvas there is no list, and so no button for one.
  expect(page.getByRole('button', { name: 'Show places' }).query()).toBeNull()
  const popup = () => container.querySelector('.leaflet-popup')
  const element = marker.element() as HTMLElement
  // The first round presses Escape with the focus still on the marker, the second from a link
  // inside the popup. Both must close it and leave the focus on the marker, or a keyboard user
  // would lose their place.
  for (const inside of [false, true]) {
    element.focus()
    await userEvent.keyboard('{Enter}')
    await expect.element(page.getByRole('status').filter({ hasText: 'Open until six' })).toBeVisible()
    await expect.element(marker).toHaveAttribute('aria-expanded', 'true')
    if (inside) popup()?.querySelector('a')?.focus()
    await userEvent.keyboard('{Escape}')
    await expect.poll(popup).toBeNull()
    expect(document.activeElement).toBe(element)
  }
  const view = page.getByRole('group', { name: /^Map: arrow keys/ })
  // The focus ring is drawn by a pseudo-element, so it can be read only from the computed style.
  const mark = () => getComputedStyle(view.element(), '::after').borderTopWidth
  // Checked before focusing too, since a ring that is there all the time would pass the check
  // after it.
  expect(mark()).not.toBe('2px')
  ;(view.element() as HTMLElement).focus()
  await expect.poll(mark).toBe('2px')
  const credit = page.getByRole('link', { name: 'OpenStreetMap' })
  await expect.element(credit).toBeVisible()
  await expect
    .poll(() => container.querySelector('img.leaflet-tile')?.getAttribute('src'))
    .toMatch(/^https:.*\/tiles\//)
})

test('whoever zooms by key can go on zooming', async () => {
  const { container } = await render(<ArtifactStageView canvasType="map" raw={PLACES} />)
  const zoomIn = page.getByRole('button', { name: 'Zoom in' })
  await expect.element(zoomIn).toBeVisible()
  ;(zoomIn.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  // By key the focus stays on the button, so Enter can be pressed again. A click with the pointer
  // hands it to the map instead, where the arrow keys work.
  await expect.element(zoomIn).toHaveFocus()
  await zoomIn.click()
  await expect.element(page.getByRole('group', { name: /^Map: arrow keys/ })).toHaveFocus()
  // The library fails at a map that goes while it zooms.
  await expect.poll(() => container.querySelector('.leaflet-zoom-anim')).toBeNull()
})

test('in a narrow canvas the places open in a list, whose presses fly the map there', async () => {
  // A narrow canvas puts the list behind a button instead of beside the map.
  const narrow = { isFullscreen: false, isNarrow: true, width: 400, height: 800 }
  const { container } = await render(
    <CanvasPresentationProvider value={narrow}>
      <ArtifactStageView
        canvasType="map"
        mode="canvas"
        raw={PLACES.replace('1e+308', '57.70849').replace('-1e+308', '11.9674')}
      />
    </CanvasPresentationProvider>,
  )
  await page.getByRole('button', { name: 'Show places' }).click()
  // Reads the zoom level out of the address of each tile, which shows how near the map is without
  // asking the library.
  const tileZooms = () =>
    [...container.querySelectorAll('img.leaflet-tile')].map(
      (tile) => tile.getAttribute('src')?.match(/tiles\/(\d+)/)?.[1],
    )
  // Waits for the first tiles, as the check after it would pass on an empty list without proving
  // anything.
  await expect.poll(tileZooms).not.toEqual([])
  expect(tileZooms()).not.toContain('13')
  // The place has no label, so its row shows the coordinates, rounded to three decimals: 57.70849
  // becomes 57.708.
  await page.getByRole('list', { name: 'Places' }).getByText('57.708, 11.967').click()
  await expect.poll(tileZooms).toContain('13')
})

test('what names no place shows its text', async () => {
  // The only marker lacks a `lng`, so no point is left and the reason is shown with a way to the
  // source.
  await render(<ArtifactStageView canvasType="map" raw='{"markers": [{"lat": ""}]}' />)
  await expect.element(page.getByText('Map `markers` need at least one {lat, lng} point.')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Show source' })).toBeVisible()
})
