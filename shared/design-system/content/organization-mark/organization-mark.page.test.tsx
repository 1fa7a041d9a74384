/*
 * Renders OrganizationMark in a real browser to check the painted letters, their computed size,
 * and the change between logo and letters.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OrganizationMark } from '.'

const letters = (text: string) => page.getByRole('img', { name: `Organization abbreviation ${text}`, exact: true })

test.for([
  [{ name: ' northwind', size: 'md' }, 'N', 11],
  [{ name: 'Northwind', abbreviation: ' nwtr ', size: 'md' }, 'NWT', 9],
  [{ name: ' ', size: 'fill' }, '?', 44],
] as const)('%j paints "%s" at %i px', async ([props, text, pixels]) => {
  await render(
    <div style={{ width: 100, height: 100 }}>
      <OrganizationMark {...props} />
    </div>,
  )
  const mark = letters(text).element()
  // The text has to be empty because ::before paints the letters, so the font size is read there
  // too.
  expect([mark.textContent, getComputedStyle(mark, '::before').fontSize]).toEqual(['', `${pixels}px`])
})

test('the letters take over from a logo that fails, and a new address is tried again', async () => {
  const { rerender } = await render(<OrganizationMark name="Northwind" logoUrl="data:image/png;base64,AAAA" />)
  await expect.element(letters('N')).toBeVisible()
  const logoUrl = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`
  await rerender(<OrganizationMark name="Northwind" logoUrl={logoUrl} />)
  await expect.element(page.getByRole('img', { name: 'Northwind' })).toBeVisible()
})
