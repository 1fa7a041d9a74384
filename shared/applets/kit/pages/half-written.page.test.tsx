import { button, named } from '@quendal/design-system/layers/testing/hands'
import { type FormEvent, useEffect, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletFrame } from '../frame/applet-frame'
import { useRows } from '../rows/use-rows'
import { pretendHost } from '../testing/pretend-host'
import { navigate } from './navigation'
import { Pages } from './pages'
import { usePage } from './use-page'

beforeEach(() => localStorage.clear())

let savedByKey = 0

/** Written as most are: nothing in it thinks of a look at another page. */
function Booking() {
  const { create } = useRows('bookings')
  const { page: here } = usePage()
  const [guest, setGuest] = useState('')
  const [hasBreakfast, setHasBreakfast] = useState(false)
  useEffect(() => {
    const save = ({ key }: KeyboardEvent) => key === 'F2' && savedByKey++
    window.addEventListener('keydown', save)
    return () => window.removeEventListener('keydown', save)
  }, [])
  async function add(event: FormEvent) {
    event.preventDefault()
    await create({ guest }).catch(() => {})
  }
  return (
    <form onSubmit={add}>
      <h2>{here.title}</h2>
      <input aria-label="Guest" value={guest} onChange={({ target }) => setGuest(target.value)} />
      <input
        type="checkbox"
        aria-label="Breakfast"
        checked={hasBreakfast}
        onChange={({ target }) => setHasBreakfast(target.checked)}
      />
      <button type="submit">Add</button>
      <button type="button" onClick={() => void navigate('/calendar')}>
        Cancel
      </button>
    </form>
  )
}

const Calendar = () => (
  <>
    <h2>Free days</h2>
    <button type="button" onClick={() => void navigate('/new')}>
      Book Friday
    </button>
  </>
)

const PAGES = [
  { path: '/calendar', title: 'Calendar', file: 'calendar' },
  { path: '/new', title: 'New booking', file: 'booking' },
]

async function writeHalf() {
  const host = pretendHost({ record: { pages: PAGES }, tables: { bookings: [{ guest: 'Ana' }] } })
  let route = { path: ['new'], params: {} }
  host.channel.nav.current = async () => route
  host.channel.nav.go = async (to) => {
    route = { path: to.split('/').filter(Boolean), params: {} }
    host.emit('nav', route)
  }
  await render(
    <AppletFrame host={host.channel}>
      <Pages components={{ calendar: Calendar, booking: Booking }} />
    </AppletFrame>,
  )
  await guest().fill('Vuković')
  await page.getByRole('checkbox').click()
  return host
}

const guest = () => named('textbox', 'Guest')
const tab = (name: string) => page.getByRole('tab', { name })
const calendar = () => page.getByRole('heading', { name: 'Free days' })

test('half a form is there after a look at another page, which neither shows it nor gives it keys', async () => {
  await writeHalf()
  for (let look = 0; look < 2; look++) {
    await tab('Calendar').click()
    await expect.element(calendar()).toBeVisible()
    await expect.element(guest()).not.toBeInTheDocument()
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'F2' }))
    expect(savedByKey).toBe(0)
    await tab('New booking').click()
    await expect.element(guest()).toHaveValue('Vuković')
    await expect.element(page.getByRole('checkbox')).toBeChecked()
    await expect.element(page.getByRole('heading', { name: 'New booking' })).toBeVisible()
  }
})

test.for<[how: string, leave: (host: Awaited<ReturnType<typeof writeHalf>>) => Promise<unknown>, guest: string]>([
  [
    'that was saved',
    async (host) => {
      await button('Add').click()
      await expect.poll(() => host.data.calls).toContain('create bookings')
      await tab('Calendar').click()
    },
    '',
  ],
  [
    'that could not be saved',
    async (host) => {
      host.data.refusals.push({ code: 'unreachable', message: 'No network.' })
      await button('Add').click()
      await expect.poll(() => host.data.calls).toContain('create bookings')
      await tab('Calendar').click()
    },
    'Vuković',
  ],
  ['that was cancelled', () => button('Cancel').click(), ''],
])('of a form %s, what is not saved is there', async ([, leave, left]) => {
  await leave(await writeHalf())
  await expect.element(calendar()).toBeVisible()
  await tab('New booking').click()
  await expect.element(guest()).toHaveValue(left)
})

test('where the applet leads to a form, that is a new one', async () => {
  await writeHalf()
  await tab('Calendar').click()
  await button('Book Friday').click()
  await expect.element(guest()).toHaveValue('')
})
