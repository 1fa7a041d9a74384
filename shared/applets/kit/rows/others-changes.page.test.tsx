import { Select } from '@quendal/design-system/control-select'
import { OptionCombobox } from '@quendal/design-system/option-combobox'
import { RadioGroup, RadioGroupItem } from '@quendal/design-system/radio-group'
import { Switch } from '@quendal/design-system/switch'
import { heardConsole } from '@quendal/kit/testing/console'
import { type ReactNode, useRef, useState } from 'react'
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
  readonly other: Booking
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

/** Begins with copies of what was chosen, too. */
function PickedForm({ booking, save }: Shown) {
  const [{ room, guest }] = useState(booking)
  return (
    <form action={(sent) => void save({ room, guest, note: sent.get('note') })}>
      <Select aria-label="Room" value={String(room)} options={[{ value: String(room), label: 'Garden room' }]} />
      <OptionCombobox ariaLabel="Guest" value={(guest as typeof ADA)[0].id} getLabel={() => 'Ada'} options={['ada']} />
      <input aria-label="Note" name="note" />
      <button type="submit">Save</button>
    </form>
  )
}

/** Its rooms can be chosen anew. */
function RoomForm({ booking, save }: Shown) {
  const [room, setRoom] = useState(String(booking.room))
  return (
    <form action={() => void save({ room, price: 97 })}>
      <OptionCombobox ariaLabel="Room" value={room} onChange={setRoom} options={['garden', 'blue']} />
      <input aria-label="Price" defaultValue="97" />
      <button type="submit">Save</button>
    </form>
  )
}

/** Chooses by a switch and radio buttons, and is no form. */
function ChoicesDialog({ booking, save }: Shown) {
  const [{ price, note }] = useState(booking)
  const [room, setRoom] = useState(String(booking.room))
  const [cot, setCot] = useState(booking.cot === true)
  const [text, setText] = useState(String(note))
  return (
    <div>
      <input aria-label="Price" defaultValue={String(price)} />
      <input aria-label="Note" value={text} onChange={({ target }) => setText(target.value)} />
      <Switch aria-label="Cot" checked={cot} onCheckedChange={setCot} />
      <RadioGroup aria-label="Room" value={room} onValueChange={setRoom}>
        <RadioGroupItem aria-label="Garden" value="garden" />
        <RadioGroupItem aria-label="Blue" value="blue" />
      </RadioGroup>
      <button type="button" onClick={() => save({ price, note: text, cot, room, nights: 2 })}>
        Save
      </button>
    </div>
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

/** Its buttons save at once, and its other fields happen to show what they save. */
const Sheet = ({ booking, save }: Shown) => (
  <div role="dialog">
    <input aria-label="Nights" defaultValue="97" />
    <input aria-label="Comment" />
    <button type="button" onClick={() => save({ price: Number(booking.price) - 1 })}>
      Less
    </button>
    <button type="button" onClick={() => save({ note: '' })}>
      No note
    </button>
    <button type="button" onClick={() => save({ note: '', price: null })}>
      Empty
    </button>
  </div>
)

/** Its button saves at once, among the fields of other bookings. */
const Among = ({ booking, save }: Shown) => (
  <div>
    {[97, 1, 2, 3].map((nights) => (
      <input key={nights} aria-label={`Nights of ${nights}`} defaultValue={nights} />
    ))}
    <button type="button" onClick={() => save({ price: Number(booking.price) - 1, nights: 2 })}>
      Less
    </button>
  </div>
)

/** Saves what is chosen here for many bookings at once. */
const Bulk = ({ save }: Shown) => (
  <select aria-label="Note" onChange={({ target }) => save({ note: target.value })}>
    <option>Choose</option>
    <option value="">No note</option>
  </select>
)

/** Saves a note that no field shows, beside an empty comment. */
const Chosen = ({ save }: Shown) => (
  <form action={() => void save({ price: 97, comment: '', note: '' })}>
    <input aria-label="Price" defaultValue="97" />
    <input aria-label="Comment" />
    <button type="submit">Save</button>
  </form>
)

/** Begins with values of its own. */
const Standard = ({ save }: Shown) => (
  <form action={() => void save({ price: 97, note: 'Cot' })}>
    <input aria-label="Price" defaultValue="97" />
    <input aria-label="Note" defaultValue="Cot" />
    <button type="submit">Save</button>
  </form>
)

const Copied = ({ other, save }: Shown) => (
  <div>
    <input aria-label="Price" defaultValue={String(other.price)} />
    <input aria-label="Note" defaultValue={String(other.note)} />
    <button type="button" onClick={() => save({ price: other.price, note: other.note })}>
      Copy
    </button>
  </div>
)

const twoDigits = (part: number) => String(part).padStart(2, '0')

/** Shows a moment by the clocks here. */
function Appointment({ booking, save }: Shown) {
  const [start] = useState(() => new Date(String(booking.starts)))
  const day = [start.getFullYear(), start.getMonth() + 1, start.getDate()].map(twoDigits).join('-')
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault()
        const { starts, note } = Object.fromEntries(new FormData(event.currentTarget))
        save({ starts: new Date(String(starts)).toISOString(), note })
      }}
    >
      <input
        type="datetime-local"
        name="starts"
        defaultValue={`${day}T${[start.getHours(), start.getMinutes()].map(twoDigits).join(':')}`}
      />
      <input aria-label="Note" name="note" />
      <button type="submit">Save</button>
    </form>
  )
}

/** A page may fill in its fields only once it has shown them. */
const FilledLater = ({ booking, save }: Shown) => {
  const price = useRef<HTMLInputElement>(null)
  function fill() {
    if (price.current) price.current.value = String(booking.price)
  }
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault()
        save({ price: Number(price.current?.value), note: '' })
      }}
    >
      <input aria-label="Price" ref={price} onFocus={() => setTimeout(fill)} />
      <button type="submit">Save</button>
    </form>
  )
}

const ADA = [{ token: 'record', id: 'ada', label: 'Ada' }] as const

const BOOKINGS = [
  { price: 97, note: '', starts: '2027-01-04T09:00:00+00:00', room: 'garden', guest: ADA, cot: false },
  { price: 97, note: 'Second' },
]

async function openBooking(Draw: (shown: Shown) => ReactNode) {
  heardConsole()
  const host = pretendHost({ tables: { bookings: BOOKINGS } })
  const announce = vi.fn<AnnounceRefusal>()
  const saved = vi.fn()
  function Bookings() {
    const { rows, update } = useRows('bookings')
    const [isOpen, setOpen] = useState(true)
    const [booking, other] = rows
    if (!booking || !other) return null
    return (
      <div>
        <p>{`${booking.price} ${booking.note} ${booking.starts} ${booking.room}`}</p>
        <button type="button" onClick={() => setOpen(!isOpen)}>
          Open
        </button>
        {isOpen && <Draw {...{ booking, other }} save={(patch) => update(booking._id, patch).then(saved, saved)} />}
      </div>
    )
  }
  await render(
    <AppletFrame host={host.channel} announceRefusal={announce}>
      <Bookings />
    </AppletFrame>,
  )
  async function colleagueSets(patch: Partial<Record<string, unknown>>) {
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

test('a form that was open while a colleague moved an appointment leaves it where it is', async () => {
  const { booking, saved, colleagueSets } = await openBooking(Appointment)
  await colleagueSets({ starts: '2027-01-04T14:00:00+00:00' })
  await note.fill('Brings the contract')
  await press('Save')
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject({ starts: '2027-01-04T14:00:00+00:00', note: 'Brings the contract' })
})

test('a form that was open while a colleague chose another room and guest leaves both', async () => {
  const { booking, saved, colleagueSets } = await openBooking(PickedForm)
  const theirs = { price: 120, room: 'attic', guest: [{ ...ADA[0], id: 'ben', label: 'Ben' }] }
  await colleagueSets(theirs)
  await note.fill('Cot')
  await press('Save')
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject({ ...theirs, note: 'Cot' })
})

test('a dialog with a switch, radio buttons and a value of its own leaves what a colleague has changed there', async () => {
  const { booking, announce, saved, colleagueSets } = await openBooking(ChoicesDialog)
  const theirs = { price: 120, cot: true, room: 'attic' }
  await colleagueSets(theirs)
  await note.fill('Comes late')
  await press('Save')
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject({ ...theirs, note: 'Comes late', nights: 2 })
  expect(announce).not.toHaveBeenCalled()

  await page.getByRole('radio', { name: 'Blue' }).click()
  await press('Save')
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject(theirs)
})

test('a form leaves the price of a colleague also where another row happens to be as it is', async () => {
  const { booking, saved, colleagueSets } = await openBooking(WholeForm)
  await colleagueSets({ price: 120 })
  await note.fill('Second')
  await press('Save')
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject({ price: 120, note: 'Second' })
})

test('whoever chooses a room, and then the former one again, is asked about that of a colleague', async () => {
  const { booking, announce, colleagueSets } = await openBooking(RoomForm)
  await colleagueSets({ room: 'attic' })
  for (const room of ['blue', 'garden']) {
    await page.getByRole('combobox', { name: 'Room' }).click()
    await page.getByRole('option', { name: room }).click()
  }
  await press('Save')
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(booking()?.room).toBe('attic')
  await announce.mock.lastCall?.[2]?.()
  expect(booking()?.room).toBe('garden')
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

test.for<[what: string, Draw: (shown: Shown) => ReactNode, theirs: object, act: () => Promise<unknown>, now: object]>([
  ['a price that a button lowers', Sheet, { price: 98 }, () => press('Less'), { price: 97 }],
  ['what is lowered in a list', Among, { price: 98 }, () => press('Less'), { price: 97, nights: 2 }],
  ['a note that a button takes away', Sheet, { note: 'Ben' }, () => press('No note'), { note: '' }],
  ['all that a button empties', Sheet, { note: 'Ben' }, () => press('Empty'), { note: '', price: null }],
  ['what is chosen for many', Bulk, { note: 'Ben' }, () => note.selectOptions('No note'), { note: '' }],
  ['what a form has chosen without a field', Chosen, { note: 'Ben' }, () => press('Save'), { note: '' }],
  ['what is copied of another row', Copied, { price: 120 }, () => press('Copy'), { price: 97, note: 'Second' }],
  [
    'what a form that is opened later begins with',
    Standard,
    { price: 120 },
    async () => {
      await press('Open')
      await press('Open')
      await press('Save')
    },
    { price: 97, note: 'Cot' },
  ],
  [
    'a price that is typed back',
    FilledLater,
    { price: 120 },
    async () => {
      await price.click()
      await expect.element(price).toHaveValue('120')
      await userEvent.keyboard('{Control>}a{/Control}97')
      await press('Save')
    },
    { price: 97 },
  ],
])('%s is saved, though it stood there before a colleague changed it', async ([, Draw, theirs, act, now]) => {
  const { booking, announce, saved, colleagueSets } = await openBooking(Draw)
  await colleagueSets(theirs)
  await act()
  await expect.poll(() => saved.mock.calls.length).toBe(1)
  expect(booking()).toMatchObject(now)
  expect(announce).not.toHaveBeenCalled()
})

test('whoever goes on typing where a colleague has written is asked once, and has all of it saved then', async () => {
  const { booking, announce, colleagueSets } = await openBooking(TypedField)
  await note.click()
  await userEvent.keyboard('T')
  await expect.poll(booking).toMatchObject({ note: 'T' })
  await colleagueSets({ note: 'Coffee' })
  await userEvent.keyboard('ea, please')
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  await announce.mock.lastCall?.[2]?.()
  expect([booking()?.note, announce.mock.calls.length]).toEqual(['Tea, please', 1])
})
