import { homeApp, sampleFace, signedInState } from '@quendal/bridges/testing'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { showFirstScreen } from '../../testing/in-page'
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

test('a face that awaits its picture, and its badge, are seen only once that takes long, and the picture at once', async () => {
  const planner = (hue: number, awaitsPicture: boolean) =>
    signedInState({ apps: [homeApp('Planner', { icon: sampleFace(hue), awaitsPicture, ownIcon: true })] })
  const { container, change } = await showFirstScreen(planner(10, true))
  const seen = () => {
    const parts = container.querySelectorAll('[data-app-picture], [data-slot="organization-badge"]')
    const visible = [...parts].filter((part) => part.checkVisibility({ opacityProperty: true }))
    return visible.map((part) => part.getAttribute('src') ?? 'badge')
  }
  await expect.poll(() => container.querySelector('[data-app-picture]:not([hidden])')).toBeTruthy()
  const appearing = container.querySelector('main')?.getAnimations({ subtree: true }) ?? []
  for (const animation of appearing) {
    animation.pause()
    animation.currentTime = 0
  }
  expect(seen()).toEqual([])
  await change(planner(200, false))
  await expect.poll(seen).toEqual([sampleFace(200), 'badge'])
})

test('with large text, the first apps are in view with their names', async () => {
  // As after "Zoom In", when the engine asks no media query anew until the window gets another size.
  await page.viewport(960, 620)
  const { style } = document.documentElement
  style.zoom = '1.75'
  onTestFinished(() => {
    style.zoom = ''
  })
  const { container } = await showFirstScreen(signedInState({ apps: [homeApp('Planner')] }))
  const band = container.querySelector<HTMLElement>('[data-home-band]')
  expect(band?.offsetHeight).toBe(128)
})
