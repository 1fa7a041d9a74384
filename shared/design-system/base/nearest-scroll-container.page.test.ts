import { afterEach, expect, test } from 'vitest'
import { nearestScrollContainer } from './nearest-scroll-container'

afterEach(() => document.body.replaceChildren())

test.for([
  [101, 'outer'],
  [102, 'inner'],
] as const)('100 pixels that hold %i scroll in the %s box', ([height, id]) => {
  document.body.innerHTML = `
    <div id="outer" style="overflow-y: auto; height: 50px">
      <div id="inner" style="overflow-y: auto; height: 100px"><p style="height: ${height}px; margin: 0"></p></div>
    </div>`
  expect(nearestScrollContainer(document.querySelector('p'))?.id).toBe(id)
  expect(nearestScrollContainer(document.querySelector('#outer'))).toBeNull()
})
