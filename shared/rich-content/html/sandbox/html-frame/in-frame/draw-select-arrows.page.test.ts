import { expect, onTestFinished, test, vi } from 'vitest'
import { drawSelectArrows } from './draw-select-arrows'

const FIELD = '<select style="appearance: auto; background: none; padding: 8px"><option>New</select>'

const nextFrames = () =>
  new Promise((resolve) => {
    requestAnimationFrame(() => requestAnimationFrame(resolve))
  })

test('arrows are drawn for fields that come, and not anew whenever the page tells the time', async () => {
  const box = document.body.appendChild(document.createElement('div'))
  box.innerHTML = `<p>08:00</p>${FIELD}`
  const arrows = () => Array.from(box.querySelectorAll('select'), ({ dataset }) => dataset.orvekSelect)
  drawSelectArrows(4)
  await expect.poll(arrows).toEqual(['ltr'])
  const looks = vi.spyOn(window, 'getComputedStyle')
  onTestFinished(() => {
    looks.mockRestore()
    box.remove()
  })
  box.firstElementChild?.replaceChildren('08:01')
  await nextFrames()
  expect(looks.mock.calls).toEqual([])
  box.insertAdjacentHTML('beforeend', FIELD)
  await expect.poll(arrows).toEqual(['ltr', 'ltr'])
})
