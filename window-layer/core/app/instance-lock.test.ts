import { once } from 'node:events'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { handToRunningCopy, lockNameOf, takeInstanceLock } from './instance-lock'

test("a stranger who holds the lock's name cannot stop the start, nor make a second copy run by letting go", async () => {
  const folder = temporaryFolder()
  const stranger = createServer().listen(lockNameOf(folder))
  await once(stranger, 'listening')
  const heard: unknown[] = []
  const release = await takeInstanceLock(folder, [], (args) => heard.push(args) > 0)
  onTestFinished(() => release?.())
  await once(stranger.close(), 'close')
  expect([await takeInstanceLock(folder, ['link'], () => true), heard]).toEqual([null, [['link']]])
}, 30_000)

test('a start ends when the running copy is frozen: the system takes the connection, and nobody ever answers', async () => {
  const folder = temporaryFolder()
  for (const address of [lockNameOf(folder), join(folder, 'instance.socket')]) {
    const server = createServer({ allowHalfOpen: true }).listen(address)
    await once(server, 'listening')
    onTestFinished(() => void server.close())
  }
  await expect(takeInstanceLock(folder, ['link'], () => true, 50)).rejects.toThrow('does not answer')
})

test('arguments are handed to a running copy alone, and nothing is started or left without one', async () => {
  const folder = temporaryFolder()
  expect([await handToRunningCopy(join(folder, 'none'), []), await handToRunningCopy(folder, ['link'])]).toEqual([
    false,
    false,
  ])
  const heard: unknown[] = []
  const release = await takeInstanceLock(folder, [], (args) => heard.push(args) > 0)
  onTestFinished(() => release?.())
  expect([await handToRunningCopy(folder, ['link']), heard]).toEqual([true, [['link']]])
})
