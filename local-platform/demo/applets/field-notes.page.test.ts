import { expect, onTestFinished, test, vi } from 'vitest'
import notesPage from './field-notes/page.html?raw'

test('a note that is begun in a window which was open all night is of the new day, and stays so', async () => {
  const calendarDay = vi.fn(() => '2026-12-31')
  const nothing = () => {}
  vi.stubGlobal('orvek', { calendarDay, rows: async () => ({ rows: [] }), subscribe: nothing, runButton: nothing })
  const frame = document.createElement('iframe')
  frame.srcdoc = `<script>const { orvek } = parent</script>${notesPage}`
  document.body.append(frame)
  onTestFinished(() => {
    frame.remove()
    vi.unstubAllGlobals()
  })
  const field = (name: string) => frame.contentDocument?.querySelector<HTMLInputElement>(`[name="${name}"]`)
  const day = () => field('visited_on')?.value
  await expect.poll(day).toBe('2026-12-31')
  calendarDay.mockReturnValue('2027-01-01')
  const place = field('place')
  place?.focus()
  expect(day()).toBe('2027-01-01')
  if (place) place.value = 'Paysandu'
  calendarDay.mockReturnValue('2027-01-02')
  field('text')?.focus()
  expect(day()).toBe('2027-01-01')
})
