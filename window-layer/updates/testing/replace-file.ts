// A process of its own that replaces a file, for a test that kills it half-way.
import { replaceFile } from '../install'

const [target = '', file = '', sha512 = ''] = process.argv.slice(2)
replaceFile(target, { file, sha512 })
