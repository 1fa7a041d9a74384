import { homeApp, sampleFace, signedInState } from '@quendal/bridges/testing'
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

test('a face that awaits its picture is seen only once that takes long, and the picture at once', async () => {
  const planner = (hue: number, awaitsPicture: boolean) =>
    signedInState({ apps: [homeApp('Planner', { icon: sampleFace(hue), awaitsPicture })] })
  const { container, change } = await showFirstScreen(planner(10, true))
  const seen = () => {
    const pictures = container.querySelectorAll<HTMLImageElement>('[data-app-picture]')
    return [...pictures].filter((picture) => picture.checkVisibility({ opacityProperty: true })).map(({ src }) => src)
  }
  await expect.poll(() => container.querySelector('[data-app-picture]:not([hidden])')).toBeTruthy()
  const appearing = container.querySelector('main')?.getAnimations({ subtree: true }) ?? []
  for (const animation of appearing) {
    animation.pause()
    animation.currentTime = 0
  }
  expect(seen()).toEqual([])
  await change(planner(200, false))
  await expect.poll(seen).toEqual([sampleFace(200)])
})

test('with large text, the first apps are in view with their names', async () => {
  // What is left of the window at 175 %.
  await page.viewport(548, 350)
  await showFirstScreen(signedInState({ apps: [homeApp('Planner')] }))
  const { bottom } = button('Open Planner').element().getBoundingClientRect()
  expect(bottom).toBeLessThan(innerHeight)
})
