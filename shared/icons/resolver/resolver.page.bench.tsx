import { benchmark } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { InfoGlyph, XGlyph } from '../glyphs'
import { hasSetIcon, loadSetIcon, loadSetNamespace } from '../icon-set'
import { createIconResolver } from '.'

const KINDS =
  'anchor bell book box cake camera car cloud code flag gift heart key leaf map moon music star sun user'.split(' ')
const PLACES = [...Array(500).keys()]

benchmark('500 named icons', async (row) => {
  // Each load of the set is a promise of its own.
  const loads = new Set<unknown>()
  const { IconResolver } = createIconResolver({
    staticMap: { Info: InfoGlyph },
    fallbackZap: XGlyph,
    hasSetIcon,
    loadSetIcon: (name) => {
      loads.add(loadSetNamespace())
      return loadSetIcon(name)
    },
  })

  await render(PLACES.map((place) => <IconResolver key={place} iconName="info" />))
  row('loads of the set for names of the static table', loads.size, 0)

  const { container } = await render(
    PLACES.map((place) => <IconResolver key={place} iconName={KINDS[place % KINDS.length]} />),
  )
  await expect.poll(() => container.querySelectorAll('.glyph').length).toBe(PLACES.length)
  row(`loads of the set for ${KINDS.length} other kinds`, loads.size, 1)
})
