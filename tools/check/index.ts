import { runChecks } from './checks'

process.exitCode = (await runChecks()) === 0 ? 0 : 1
