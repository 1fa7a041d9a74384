// Runs a command on a virtual display of its own, and ends with the command's status.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { startDisplay } from './display'

const [command = '', ...args] = process.argv.slice(2)
const display = await startDisplay()
const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...display.env } })
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => child.kill(signal))
const [status] = await once(child, 'exit')
process.exit(status ?? 1)
