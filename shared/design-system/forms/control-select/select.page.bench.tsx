import { benchmark } from '@quendal/testing/benchmark'
import { render } from 'vitest-browser-react'
import { Select } from '.'

benchmark('A select with 5,000 options', async (row) => {
  const options = Array.from({ length: 5000 }, (_, index) => ({ value: `${index}`, label: `Order ${index}` }))
  const { container } = await render(<Select aria-label="Order" value="7" options={options} searchAt={10} />)
  row('buttons and rows until it opens', container.ownerDocument.querySelectorAll('button, [role^=menu]').length, 1)
})
