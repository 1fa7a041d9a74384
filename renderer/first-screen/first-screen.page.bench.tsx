import { homeApp, signedInState } from '@quendal/bridges/testing'
import { benchmark } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { nextFrames, showFirstScreen, watchChanges } from '../testing/in-page'

benchmark('First screen: a home of 300 apps', async (row) => {
  const apps = Array.from({ length: 300 }, (_, index) => homeApp(`App ${index}`, { company: `Company ${index % 10}` }))
  const { container, asks, send, change } = await showFirstScreen(signedInState({ apps }))
  await expect.poll(() => container.querySelector('[data-app-letter]')).toBeNull()
  const changes = watchChanges(container.querySelector('main') ?? container)

  asks.length = 0
  for (let times = 0; times < 20; times++) send('onChanged')
  await nextFrames()
  row('asks for 20 announcements', asks.length, 20)
  row('elements changed by 20 equal states', changes().length, 0)

  await change(signedInState({ apps: apps.map((app, index) => (index === 150 ? { ...app, name: 'Renamed' } : app)) }))
  await nextFrames()
  const tiles = [...container.querySelectorAll('[data-app]')]
  row(
    'tiles changed by one renamed app',
    tiles.filter((tile) => changes().some((node) => tile.contains(node))).length,
    1,
  )
})
