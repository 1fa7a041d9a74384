import { homeApp, signedInState } from '@quendal/bridges/testing'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { button, showFirstScreen } from '../../testing/in-page'
import '../../shell.css'

test('letters stand in for a picture and for a logo only once these take long', async () => {
  const apps = [homeApp('Planner', { icon: 'data:image/png;base64,AAAA', companyLogo: 'about:blank' })]
  const { container } = await showFirstScreen(signedInState({ apps }))
  const main = container.querySelector('main')
  const areLettersSeen = () =>
    [...(main?.querySelectorAll('[data-app-letter], [data-letters]') ?? [])].map((letters) =>
      letters.checkVisibility({ opacityProperty: true }),
    )
  const appearing = main?.getAnimations({ subtree: true }) ?? []
  for (const animation of appearing) {
    animation.pause()
    animation.currentTime = 0
  }
  expect(areLettersSeen()).toEqual([false, false])
  for (const animation of appearing) animation.finish()
  expect(areLettersSeen()).toEqual([true, true])
})

test('with large text, the first apps are in view with their names', async () => {
  // What is left of the window at 175 %.
  await page.viewport(548, 350)
  await showFirstScreen(signedInState({ apps: [homeApp('Planner')] }))
  const { bottom } = button('Open Planner').element().getBoundingClientRect()
  expect(bottom).toBeLessThan(innerHeight)
})
