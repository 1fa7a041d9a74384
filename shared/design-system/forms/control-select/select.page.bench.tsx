import { benchmark } from '@quendal/testing/benchmark'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Select } from '.'

benchmark('A select with 5,000 options', async (row) => {
  const options = Array.from({ length: 5000 }, (_, index) => ({ value: `${index}`, label: `Order ${index}` }))
  const { container } = await render(<Select aria-label="Order" value="7" options={options} searchAt={10} />)
  const count = (selector: string) => container.ownerDocument.querySelectorAll(selector).length
  row('buttons and rows until it opens', count('button, [role^=menu]'), 1)
  await page.getByRole('combobox').click()
  row('rows drawn by the press that opens it', count('[role=menuitemradio]'), 100)
})
