// Run before all tests, in a process of its own: the bundler sets `NODE_ENV` for its whole process, and tests that it
// starts would inherit that.
import { sharedCopy } from './shared-copy'

await sharedCopy()
