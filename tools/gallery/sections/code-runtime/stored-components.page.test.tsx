/*
 * Mounts the stored-components section in a browser and takes its three samples in turn. The first
 * must draw and answer a click, the second must draw with a note for what it lacks, and the third
 * must give its refusal.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import StoredComponents from './stored-components'

test('a stored component is drawn, with notes for what it lacks, or its place says why it is not', async () => {
  const page = await render(<StoredComponents />)
  const button = page.getByRole('button', { name: 'Other weeks' })
  // The compiler is large.
  await expect.element(button).toBeVisible()
  // The sample starts at five weeks, and one click takes it to three, which the heading repeats.
  await button.click()
  await expect.element(page.getByRole('heading', { name: 'Orders of the last 3 weeks' })).toBeVisible()

  await page.getByRole('button', { name: 'With gaps' }).click()
  await expect.element(page.getByRole('note', { name: 'Not found: Weather in "weather-widget"' })).toBeVisible()
  for (const theme of ['light', 'dark']) {
    document.documentElement.className = theme
    expect(await accessibilityProblems(page.container)).toEqual([])
  }

  await page.getByRole('button', { name: 'Not allowed' }).click()
  await expect.element(page.getByText(/^This component tried to use "companyApp"\./)).toBeVisible()
})
