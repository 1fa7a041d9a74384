import { heardConsole } from '@quendal/kit/testing/console'
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { AnnounceRefusal } from '../../contract'
import { AppletFrame } from '../frame/applet-frame'
import { pretendHost } from '../testing/pretend-host'
import { useRows } from './use-rows'

type Booking = ReturnType<typeof useRows>['rows'][number]

interface Shown {
  readonly booking: Booking
  readonly save: (patch: Readonly<Record<string, unknown>>) => unknown
}

/** Opens with a copy of the booking, and saves all of that. */
function WholeForm({ booking, save }: Shown) {
  const [{ price, note }, setForm] = useState({ price: String(booking.price), note: String(booking.note) })
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault()
        save({ price: Number(price), note })
      }}
    >
      <input aria-label="Price" value={price} onChange={({ target }) => setForm({ price: target.value, note })} />
      <input aria-label="Note" value={note} onChange={({ target }) => setForm({ price, note: target.value })} />
      <button type="submit">Save</button>
    </form>
  )
}

/** Saves what stands in the field when that is left. */
const LeftField = ({ booking, save }: Shown) => (
  <input aria-label="Note" defaultValue={String(booking.note)} onBlur={({ target }) => save({ note: target.value })} />
)

/** Shows the row itself, and saves each letter. */
const Following = ({ booking, save }: Shown) => (
  <input aria-label="Note" value={String(booking.note)} onChange={({ target }) => save({ note: target.value })} />
)

/** Saves each letter, too. */
const TypedField = ({ booking, save }: Shown) => (
  <input
    aria-label="Note"
    defaultValue={String(booking.note)}
    onChange={({ target }) => save({ note: target.value })}
  />
)

async function openBooking(Draw: (shown: Shown) => ReactNode) {
  heardConsole()
  const host = pretendHost({ tables: { bookings: [{ price: 97, note: '' }] } })
  const announce = vi.fn<AnnounceRefusal>()
  const saved = vi.fn()
  function Bookings() {
    const { rows, update } = useRows('bookings')
    const [isOpen, setOpen] = useState(true)
    return rows.map((booking) => (
      <div key={booking._id}>
        <p>{`${booking.price} ${booking.note}`}</p>
        <button type="button" onClick={() => setOpen(!isOpen)}>
          Open
        </button>
        {isOpen && <Draw booking={booking} save={(patch) => update(booking._id, patch).then(saved, saved)} />}
      </div>
    ))
  }
  await render(
    <AppletFrame host={host.channel} announceRefusal={announce}>
      <Bookings />
    </AppletFrame>,
  )
  async function colleagueSets(patch: { price?: number; note?: string }) {
    host.data.write('bookings', 'bookings-1', patch)
    await expect.element(page.getByText(String(Object.values(patch)[0]), { exact: false })).toBeVisible()
  }
  return { booking: () => host.data.rows('bookings')[0], announce, saved, colleagueSets }
}

const [price, note] = [page.getByLabelText('Price'), page.getByLabelText('Note')]
const press = (name: string) => page.getByRole('button', { name }).click()

test('a form that was open while a colleague changed the price saves the note that was written there, and no old price', async () => {
  const { booking, announce, saved, colleagueSets } = await openBooking(WholeForm)
  await colleagueSets({ price: 120 })
  await note.fill('Cot')
  await press('Save')
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject({ price: 120, note: 'Cot' })

  // A draft that was begun before, and finished after, a colleague wrote there.
  await note.fill('Comes la')
  await colleagueSets({ note: 'Allergic to nuts' })
  await note.fill('Comes late')
  await press('Save')
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(booking()?.note).toBe('Allergic to nuts')
  await press('Save')
  await expect.poll(booking).toMatchObject({ price: 120, note: 'Comes late' })

  // Whoever opens it now sees the new price, and may mean the old one.
  await press('Open')
  await press('Open')
  await price.fill('97')
  await press('Save')
  await expect.poll(booking).toMatchObject({ price: 97, note: 'Comes late' })
})

test('a field that is only passed through saves no former words over those of a colleague, who is asked about before new ones do', async () => {
  const { booking, announce, saved, colleagueSets } = await openBooking(LeftField)
  await note.fill('Call Mario')
  await userEvent.tab()
  await expect.poll(booking).toMatchObject({ note: 'Call Mario' })
  await colleagueSets({ note: 'Mario comes on Tuesday' })
  await note.click()
  await userEvent.tab()
  await expect.poll(() => saved.mock.calls.length).toBe(2)
  expect([booking()?.note, announce.mock.calls]).toEqual(['Mario comes on Tuesday', []])

  await note.fill('Call Mario today')
  await userEvent.tab()
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(booking()?.note).toBe('Mario comes on Tuesday')
  await announce.mock.lastCall?.[2]?.()
  expect(booking()?.note).toBe('Call Mario today')
})

test.for([
  ['follows the row, after a colleague has written there', Following, { note: 'Coffee' }, 'Coffee!'],
  ['keeps to itself, beside a price that a colleague has changed', TypedField, { price: 120 }, 'Tea!'],
] as const)('whoever goes on typing in a field that %s, is asked nothing', async ([, Field, theirs, now]) => {
  const { booking, announce, colleagueSets } = await openBooking(Field)
  await colleagueSets({ price: 110 })
  await note.click()
  await userEvent.keyboard('Tea')
  await expect.poll(booking).toMatchObject({ note: 'Tea' })
  await colleagueSets(theirs)
  await userEvent.keyboard('{End}!')
  await expect.poll(booking).toMatchObject({ note: now })
  expect(announce).not.toHaveBeenCalled()
})
