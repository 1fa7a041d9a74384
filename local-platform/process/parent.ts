import { fork } from 'node:child_process'
import { join } from 'node:path'
import { PROJECT_FOLDER } from '../../tools/project'
import type { ControlAnswer } from '../control/contract'
import type { AnswerMessage, Order } from './messages'

export interface PlatformProcess {
  ask(order: Order): Promise<ControlAnswer>
  /** Answers when the process is gone. */
  end(signal: 'SIGTERM' | 'SIGKILL'): Promise<void>
  hasEnded(): boolean
}

const ENDED: ControlAnswer = { error: 'The local platform has ended.' }

export function startProcess(): PlatformProcess {
  const child = fork(join(import.meta.dirname, 'child.ts'), {
    execArgv: ['--import', join(PROJECT_FOLDER, 'node_modules/tsx/dist/loader.mjs')],
    env: { ...process.env, TSX_TSCONFIG_PATH: join(PROJECT_FOLDER, 'tsconfig.json') },
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    // Ctrl+C does not reach it, so that it is still there while the application quits.
    detached: true,
  })
  const waiting = new Map<number, (answer: ControlAnswer) => void>()
  const settle = (id: number, answer: ControlAnswer) => {
    waiting.get(id)?.(answer)
    waiting.delete(id)
  }
  child.on('message', ({ id, answer }: AnswerMessage) => settle(id, answer))
  const gone = new Promise((resolve) => child.once('exit', resolve).once('error', resolve)).then(() => {
    for (const id of waiting.keys()) settle(id, ENDED)
  })
  // Callers that are waiting for an answer would only hear of a closed connection, so the reason is logged.
  let isOrdered = false
  child.once('exit', (code, signal) => {
    if (!isOrdered) console.error(`The local platform's process has ended by itself (${signal ?? `status ${code}`}).`)
  })
  let hasEnded = false
  void gone.then(() => {
    hasEnded = true
  })
  let lastId = 0
  return {
    ask: (order) =>
      new Promise((resolve) => {
        const id = ++lastId
        waiting.set(id, resolve)
        child.send({ id, order }, (error) => error && settle(id, ENDED))
      }),
    end(signal) {
      isOrdered = true
      child.kill(signal)
      return gone
    },
    hasEnded: () => hasEnded,
  }
}
