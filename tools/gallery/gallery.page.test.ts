// Groups that take long have a test file in their own folder, so that they run beside each other. All others are here.
import { checkSections } from './testing/check-sections'

const folders = Object.keys(import.meta.glob('./sections/*/*.page.test.ts')).map((path) => path.split('/').at(-2))

await checkSections(({ group }) => !folders.includes(group))
