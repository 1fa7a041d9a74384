import { onTestFinished } from 'vitest'
import { page } from 'vitest/browser'

const USUAL = { width: 1000, height: 700 }

/**
 * Gives the page under test another size until the test ends. The driver reports a new size before the page has it, so
 * both ways wait for the page; else the next test begins on a phone.
 */
export async function resizePage(width: number, height = USUAL.height): Promise<void> {
  onTestFinished(() => setSize(USUAL.width, USUAL.height))
  await setSize(width, height)
}

async function setSize(width: number, height: number): Promise<void> {
  await page.viewport(width, height)
  while (innerWidth !== width || innerHeight !== height) await nextFrame()
  // Media queries and observers of sizes are told in the frame after.
  await nextFrame()
  await nextFrame()
}

const nextFrame = () => new Promise(requestAnimationFrame)
