// `npm run gallery [-- --port=0]`: one page with every piece of the kit and the design system at work.
import { parseArgs } from 'node:util'
import { startGallery } from './server'

const { values } = parseArgs({ options: { port: { type: 'string', default: '22480' } } })

const { address } = await startGallery({ port: Number(values.port) })
console.log(`The gallery is at ${address}`)
process.once('SIGINT', () => process.exit())
