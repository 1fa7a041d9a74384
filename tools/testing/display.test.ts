import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { startDisplay } from './display'

test('a virtual display lets in only those who have its key', async () => {
  const { env, stop } = await startDisplay('100x100')
  onTestFinished(stop)
  const lookAt = (display: NodeJS.ProcessEnv) =>
    promisify(execFile)('xdotool', ['getmouselocation'], { env: { PATH: process.env.PATH, ...display } })
  expect((await lookAt(env)).stdout).toMatch(/^x:/)
  await expect(lookAt({ DISPLAY: env.DISPLAY })).rejects.toThrow()
})
