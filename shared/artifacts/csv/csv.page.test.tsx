import { recordToasts } from '@quendal/kit/testing/recording-host'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import CsvBlock from '.'

beforeEach(freshHost)

const PEOPLE = 'name,born\r\nAda,1815\r\nBen,1990\r\nCleo,-69'

let text: string
function Block({ given = PEOPLE }: { given?: string }) {
  const [content, setContent] = useState(given)
  text = content
  return (
    <>
      <button type="button" onClick={() => setContent(`${content}\r\nDan,2001`)}>
        {'Others change it'}
      </button>
      <CsvBlock content={content} delimiter="," onCodeChange={setContent} />
    </>
  )
}

const field = page.getByRole('textbox', { name: 'Cell value' })
const cellsOf = (row: number) => page.getByRole('row').nth(row).element().textContent

test('in a sorted grid a change goes to its own row, and the keyboard goes on from there', async () => {
  await render(<Block />)
  await page.getByRole('button', { name: 'born' }).click()
  expect(cellsOf(1)).toBe('1Cleo-69')
  await page.getByText('-69').dblClick()
  await userEvent.keyboard('{Control>}a{/Control}-70{Enter}')
  expect(text).toBe(PEOPLE.replace('-69', '-70'))
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('1815')
  await userEvent.keyboard('7{Escape}')
  expect(text).toBe(PEOPLE.replace('-69', '-70'))
})

test.for([
  ['Arabic', 'right', 'الاسم,المدينة\r\nأحمد عبد الرحمن,طنطا\r\nJean Haddad,Cairo'],
  ['English', 'left', 'The name of the person,The city of the person\r\nأحمد,طنطا\r\nJean Haddad,Cairo'],
] as const)('under %s headers, cells in any language begin on the %s, below them', async ([, side, given]) => {
  await render(<Block given={given} />)
  const edges = [...document.querySelectorAll('tr')].map((row) =>
    [...row.querySelectorAll('[dir=auto]')].map((text) => {
      const words = document.createRange()
      words.selectNodeContents(text)
      return Math.round(words.getBoundingClientRect()[side])
    }),
  )
  expect(edges).toHaveLength(3)
  expect(edges[1]).toEqual(edges[0])
  expect(edges[2]).toEqual(edges[0])
})

test('where there is little room, an amount and a date keep all of their digits on one line', async () => {
  const given = 'What was bought there,Day,Amount,Balance\r\nCorks for the autumn,31/12/2026,"-3.930,73","-12.430,96"'
  await render(
    <div style={{ width: 330 }}>
      <Block given={given} />
    </div>,
  )
  const lines = [...document.querySelectorAll('td [dir=auto]')].map((text) => {
    const words = document.createRange()
    words.selectNodeContents(text)
    return new Set([...words.getClientRects()].map(({ top }) => top)).size
  })
  expect(lines.slice(1)).toEqual([1, 1, 1])
})

test('an amount keeps the order of its digits beside an Arabic currency', async () => {
  await render(<Block given={'الاسم,الراتب\r\nمنى,6 750 ج.م'} />)
  expect(cellsOf(1)).toBe('1منى6\u00a0750 ج.م')
})

test('what is typed goes to the text when another cell is opened, and nowhere unseen when others change the text', async () => {
  const notices = recordToasts()
  await render(<Block />)
  await page.getByText('Ada').dblClick()
  await userEvent.keyboard('{End} L.')
  await page.getByText('Ben').dblClick()
  expect(text).toBe(PEOPLE.replace('Ada', 'Ada L.'))
  await expect.element(field).toHaveValue('Ben')
  await userEvent.keyboard('{End} K.')
  await page.getByRole('button', { name: 'Others change it' }).click()
  await expect.element(field).not.toBeInTheDocument()
  expect(notices).toMatchObject([['error', 'Not saved', { description: 'The block changed while you edited' }]])
  expect(text).toContain('Ben,1990')
})

test('a text that can not be rewritten keeps its value, and the person hears it', async () => {
  const notices = recordToasts()
  await render(<Block given={'name,born\n"Ada" L.",1815'} />)
  await page.getByText('1815').dblClick()
  await userEvent.keyboard('6{Enter}')
  expect(notices).toMatchObject([['error', 'Not saved', { description: "This block can't hold that value" }]])
  await expect.element(page.getByText('1815')).toBeVisible()
})

test('without a way to write no cell can be edited; rows are saved as a table once all are there', async () => {
  const notices = recordToasts()
  const open = vi.fn()
  registerKindHost({ useOpenSaveToTable: () => open })
  const { rerender } = await render(<CsvBlock content={PEOPLE.slice(0, -4)} delimiter="," isStreamActive />)
  // Half of the rows would be saved, as if they were all.
  await expect.element(page.getByRole('button', { name: 'Save to table' })).toBeDisabled()
  await rerender(<CsvBlock content={PEOPLE} delimiter="," />)
  expect(page.getByRole('button', { name: 'Edit' }).elements()).toEqual([])
  await expect.element(page.getByText('3 rows × 2 columns')).toBeVisible()
  await page.getByRole('button', { name: 'Save to table' }).click()
  expect(open.mock.lastCall?.[0].grid).toEqual({
    headers: ['name', 'born'],
    rows: [
      ['Ada', '1815'],
      ['Ben', '1990'],
      ['Cleo', '-69'],
    ],
  })
  await rerender(<CsvBlock content="name,born" delimiter="," />)
  await page.getByRole('button', { name: 'Save to table' }).click()
  expect(notices).toEqual([['error', 'No CSV rows to save.', undefined]])
})

test.for([
  [10_000, 2, 2500],
  // Few rows with many cells each hold up the page, too.
  [200, 60, 5000],
] as const)('of %i rows with %i columns those near the view are drawn', async ([rows, columns, most]) => {
  const row = (text: string) => Array.from({ length: columns }, () => text).join(',')
  const given = Array.from({ length: rows + 1 }, (_, index) => row(`${index}`)).join('\n')
  const { container } = await render(<Block given={given} />)
  await expect.element(page.getByText(`${rows.toLocaleString('en')} rows × ${columns} columns`)).toBeVisible()
  expect(container.querySelectorAll('td').length).toBeLessThan(most)
})
