/*
 * Counts the date formatters made while 10,000 moments are written, and measures the bytes that
 * importing a single function brings along. The counting swaps the global `Intl` for a stub during
 * the writing and puts it back before the count is returned.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { vi } from 'vitest'
import { formatDateTime, setDisplaySettings, zoneDateTimeText } from '.'

/**
 * 10,000 successive hours are some 416 days, so a zone with summer time shows both of its offsets.
 */
const MOMENTS = Array.from({ length: 10_000 }, (_, hour) => Date.UTC(2025, 0, 1, hour))

function formattersMadeBy(write: (moment: number, index: number) => unknown): number {
  let made = 0
  const counting = new Proxy(Intl.DateTimeFormat, {
    construct(target, parameters) {
      made++
      return Reflect.construct(target, parameters)
    },
  })
  // Everything but `DateTimeFormat` is inherited from the real `Intl`.
  vi.stubGlobal('Intl', Object.create(Intl, { DateTimeFormat: { value: counting } }))
  MOMENTS.forEach(write)
  vi.unstubAllGlobals()
  return made
}

benchmark('Shared kit: formatters', (row) => {
  // The two forms alternate, so a cache that kept just the latest formatter would make a new one
  // for every date.
  const inTwoForms = (moment: number, index: number) =>
    formatDateTime(moment, index % 2 ? { month: 'long' } : undefined)
  setDisplaySettings({ zone: 'America/New_York' })
  row('made for 10,000 dates with two sets of options', formattersMadeBy(inTwoForms), 2)
  setDisplaySettings({ zone: null })
  row("the same in the computer's own zone", formattersMadeBy(inTwoForms), '2 per offset, and 1 probe')
  const inOneZone = (moment: number) => zoneDateTimeText(moment, 'Europe/Berlin')
  row('made for 10,000 zone texts in one zone', formattersMadeBy(inOneZone), 'at most 3')
})

benchmark('Shared kit: what one import brings along', async (row) => {
  for (const [name, path] of [
    ['isUuid', 'format'],
    ['formatDuration', 'format-time'],
    ['isOffline', 'net-errors'],
  ]) {
    const { bytes } = await bundleOf(`export { ${name} } from '@quendal/kit/${path}'`)
    row(`bytes for ${name}`, bytes)
  }
})
