import * as kit from '@quendal/applets/kit'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { provideScopeEntries } from '@quendal/code-runtime/scope'
import { beforeAll, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletMount } from './applet-mount'

beforeAll(() => provideScopeEntries({ '@quendal/applets/react': kit }))

const PEOPLE = `import { useState } from 'react'
  import { useRows } from '@quendal/applets/react'
  function Person({ row, update }) {
    const [amount, setAmount] = useState('')
    return <li id={row._id}>
      <input aria-label={row.name} value={amount} onChange={({ target }) => setAmount(target.value)}
        onBlur={() => update(row._id, { amount })} />
    </li>
  }
  export default function People() {
    const { rows, create, update } = useRows('people')
    return <>
      {rows.map((row) => <Person key={row._id} row={row} update={update} />)}
      <button onClick={() => create({ name: 'Cleo' })}>Add</button>
    </>
  }`

test('what is typed in a row that is still being added stays there', async () => {
  const record = { id: crypto.randomUUID(), entry: 'app.tsx', files: { 'app.tsx': PEOPLE } }
  const host = pretendHost({ record, tables: { people: [{ name: 'Ben' }] } })
  const { data } = host.channel
  const { create } = data
  const answer = Promise.withResolvers<void>()
  data.create = async (...row) => {
    await answer.promise
    return create(...row)
  }
  await render(<AppletMount channel={host.channel} scope={{}} options={{}} />)
  await userEvent.click(page.getByRole('button', { name: 'Add' }))
  const cleo = page.getByRole('textbox', { name: 'Cleo' })
  await userEvent.click(cleo)
  await userEvent.keyboard('1')
  answer.resolve()
  await expect.poll(() => cleo.element().closest('li')?.id).not.toContain('pending')
  await userEvent.keyboard('2{Tab}')
  await expect.poll(() => host.data.rows('people').map(({ amount }) => amount)).toEqual([undefined, '12'])
})
