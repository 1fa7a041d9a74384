import { brokenImportRules } from './imports'

const broken = brokenImportRules()
console.log(broken.join('\n'))
process.exitCode = broken.length === 0 ? 0 : 1
