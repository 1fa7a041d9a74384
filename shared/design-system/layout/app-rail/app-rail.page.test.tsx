/*
 * Drives the rail and the mode switch by keyboard in a real browser. The two differ at the ends:
 * the rail's arrows stop there, while those of the switch go round. Both tests enter with a single
 * Tab and then follow the focus from key to key.
 */
import { ModeSwitch } from '@quendal/design-system/mode-switch'
import { AppWindowGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppRail, AppRailAvatar, AppRailItem, AppRailSpacer } from '.'

test('the arrow keys walk the areas that can be pressed, and stop at the ends', async () => {
  await render(
    <AppRail>
      <AppRailItem icon={<AppWindowGlyph />} label="Orders" active attention="warning" attentionLabel="2 are late" />
      <AppRailItem icon={<AppWindowGlyph />} label="Stock" disabled />
      <AppRailItem icon={<AppWindowGlyph />} label="People" attention="info" />
      <AppRailSpacer />
      <AppRailAvatar label="Ada" initials="😀dam" />
    </AppRail>,
  )
  await expect.element(page.getByRole('img', { name: '2 are late' })).toBeVisible()
  // Two characters are kept by code point: the emoji counts as one, though it is two UTF-16 units.
  expect(document.querySelector('[data-initials]')).toHaveAttribute('data-initials', '😀D')
  await userEvent.keyboard('{Tab}')
  const walked: (string | null)[] = []
  // From Orders, ArrowUp stays put, ArrowDown skips the disabled Stock to People, the next one
  // reaches Ada, and the third stays there.
  for (const key of ['ArrowUp', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Home', 'End']) {
    await userEvent.keyboard(`{${key}}`)
    walked.push(document.activeElement?.getAttribute('aria-label') ?? null)
  }
  expect(walked).toEqual(['Orders', 'People', 'Ada', 'Ada', 'Orders', 'Ada'])
})

test('a mode is chosen by press or arrow, around both ends, with one tab stop', async () => {
  function Modes() {
    const [mode, setMode] = useState('list')
    const options = ['list', 'board', 'map'].map((value) => ({ value, label: value, icon: <AppWindowGlyph /> }))
    return <ModeSwitch value={mode} onValueChange={setMode} options={options} />
  }
  await render(<Modes />)
  const chosen = (name: string) => page.getByRole('radio', { name, checked: true })
  // The list is chosen at first, so Tab lands on it and ArrowLeft goes round to the last mode,
  // map.
  await userEvent.keyboard('{Tab}{ArrowLeft}')
  await expect.element(chosen('map')).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(chosen('list')).toHaveFocus()
  await page.getByRole('radio', { name: 'board' }).click()
  await expect.element(chosen('board')).toHaveAttribute('tabindex', '0')
  expect(document.querySelectorAll('[tabindex="0"]')).toHaveLength(1)
})
