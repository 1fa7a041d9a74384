import type { DataPortRow } from '@quendal/data/entity'
import { named } from '@quendal/design-system/layers/testing/hands'
import { NoticeHost } from '@quendal/design-system/notice-cards'
import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { cleanup, render } from 'vitest-browser-react'
import { AppletFrame } from '../frame/applet-frame'
import { FieldInput } from '../records/field-input'
import { useRows } from '../rows/use-rows'
import { pretendHost } from '../testing/pretend-host'
import { WritingBox } from './writing-box'

beforeEach(() => localStorage.clear())

function Customer({ row, save }: { row: DataPortRow; save(values: Readonly<Record<string, unknown>>): unknown }) {
  const [phone, setPhone] = useState(String(row.phone))
  const [note, setNote] = useState(String(row.note))
  return (
    <>
      <input aria-label="Phone" value={phone} onChange={({ target }) => setPhone(target.value)} />
      <WritingBox label="Note" value={note} onValueChange={setNote} />
      <button type="button" onClick={() => save({ phone, note })}>
        Save
      </button>
    </>
  )
}

/** Shows one after the other in the same place, as many applets do. */
function Customers() {
  const { rows, update } = useRows('customers')
  const [chosen, choose] = useState<string>()
  const row = rows.find(({ _id }) => _id === chosen)
  return (
    <>
      {rows.map(({ _id, name }) => (
        <button key={_id} type="button" onClick={() => choose(_id)}>
          {String(name)}
        </button>
      ))}
      {row && <Customer key={row._id} row={row} save={(values) => update(row._id, values).catch(() => {})} />}
    </>
  )
}

const press = (name: string) => page.getByRole('button', { name }).click()

async function openCustomers() {
  const customers = ['Bob', 'Eve'].map((name) => ({ name, phone: '', note: '' }))
  const { data, channel } = pretendHost({ tables: { customers } })
  await render(
    <AppletFrame host={channel}>
      <Customers />
    </AppletFrame>,
  )
  return { data, saved: () => data.rows('customers').map(({ phone, note }) => [phone, note]) }
}

/** Somebody has written a note about Bob, and not saved it. */
async function noteAboutBob() {
  const opened = await openCustomers()
  await press('Bob')
  await named('textbox', 'Note').fill('Pays late')
  return opened
}

test('what was saved in one record does not stand in the next, and get saved there too', async () => {
  const { data, saved } = await noteAboutBob()
  data.refusals.push({ code: 'unreachable', message: 'No connection.' })
  await press('Save')
  const kept = () => Object.values(localStorage).join()
  await expect.poll(kept).toContain('"text":"Pays late","place":"field"')

  await press('Save')
  await expect.poll(saved).toEqual([
    ['', 'Pays late'],
    ['', ''],
  ])
  await press('Eve')
  await named('textbox', 'Phone').fill('555 0100')
  await press('Save')
  await expect.poll(saved).toEqual([
    ['', 'Pays late'],
    ['555 0100', ''],
  ])
})

test.for([false, true])(
  'what was left unsaved in one record is only offered in the next (window closed: %s)',
  async (isClosed) => {
    const opened = await noteAboutBob()
    if (isClosed) await cleanup()
    const { saved } = isClosed ? await openCustomers() : opened
    await press('Eve')
    await named('textbox', 'Phone').fill('555 0100')
    await press('Save')
    await expect.poll(saved).toEqual([
      ['', ''],
      ['555 0100', ''],
    ])
    await press('Bob')
    await press('Put it here')
    await expect.element(named('textbox', 'Note')).toHaveValue('Pays late')
  },
)

function Reply() {
  const [text, setText] = useState('')
  return <WritingBox label="Reply" value={text} onValueChange={setText} />
}

function Replies() {
  const [people, setPeople] = useState(['Bob'])
  return (
    <>
      {people.map((person) => (
        <Reply key={person} />
      ))}
      <button type="button" onClick={() => setPeople(['Bob', 'Eve'])}>
        Next
      </button>
    </>
  )
}

test('what somebody writes is no matter of the boxes that come beside it', async () => {
  await render(
    <AppletFrame host={pretendHost().channel}>
      <Replies />
    </AppletFrame>,
  )
  await named('textbox', 'Reply').fill('Dear Bob')
  await page.getByRole('button', { name: 'Next' }).click()
  const replies = page.getByRole('textbox', { name: 'Reply' })
  await replies.nth(1).fill('Dear Eve')
  const texts = replies.elements().map((box) => (box as HTMLTextAreaElement).value)
  expect([texts, page.getByText('Not saved yet').elements()]).toEqual([['Dear Bob', 'Dear Eve'], []])
})

test.for<[string, (person: string) => React.ReactNode]>([
  ['a heading', (person) => <h2>{person}</h2>],
  [
    'a letter that many send as it stands',
    (person) => (
      <>
        <h2>{person}</h2>
        <p>{'I would like to see the flat, please. '.repeat(4)}</p>
      </>
    ),
  ],
  [
    'fields that are called the same for everybody',
    (person) => <FieldInput source="customers" field="name" value={person} onValueChange={() => {}} />,
  ],
])(
  'a reply that was left in a closed window stands below the one to whom it was written, and is offered elsewhere: %s',
  async ([, showPerson]) => {
    const open = (person: string) =>
      render(
        <AppletFrame host={pretendHost({ tables: { customers: [{ name: 'Bob' }] } }).channel}>
          {showPerson(person)}
          <Reply />
        </AppletFrame>,
      )
    const reply = () => named('textbox', 'Reply')
    await open('Bob')
    await reply().fill('Dear Bob')
    await cleanup()
    await open('Eve')
    await expect.element(page.getByText('Not saved yet')).toBeVisible()
    await expect.element(reply()).toHaveValue('')
    await cleanup()
    await open('Bob')
    await expect.element(reply()).toHaveValue('Dear Bob')
  },
)

test('a reply that is left stands there again also where the one to whom it goes is shown late', async () => {
  const open = (person: string) => (
    <>
      <AppletFrame host={channel}>
        <h2>{person}</h2>
        <Reply />
      </AppletFrame>
      <NoticeHost />
    </>
  )
  let { channel } = pretendHost()
  await render(open('Bob'))
  await named('textbox', 'Reply').fill('Dear Bob')
  await cleanup()
  channel = pretendHost().channel
  const { rerender } = await render(open(''))
  await expect.element(page.getByText('Not saved yet')).toBeVisible()
  await rerender(open('Bob'))
  await expect.element(named('textbox', 'Reply')).toHaveValue('Dear Bob')
})

test('a text that the applet keeps itself does not come back once somebody has taken it back', async () => {
  let kept = ''
  function Letter() {
    const [text, setText] = useState(kept)
    kept = text
    return (
      <>
        <WritingBox label="Letter" value={text} onValueChange={setText} />
        <button type="button" onClick={() => setText('')}>
          Undo
        </button>
      </>
    )
  }
  const open = () =>
    render(
      <AppletFrame host={pretendHost().channel}>
        <Letter />
      </AppletFrame>,
    )
  const words = () => Object.values(localStorage).join()
  await open()
  await named('textbox', 'Letter').fill('Dear Bob')
  await cleanup()
  await open()
  await press('Undo')
  await expect.poll(words).not.toContain('Dear Bob')
})
