/*
 * Counts the work behind app faces instead of timing it: drawings and file writes for a new and an
 * unchanged face, picture reads and memory for a list of 50 apps, and the modules that small entry
 * sources pull in. Each figure goes to `row` beside a fixed number. The order within a benchmark
 * matters, since later rows measure what earlier steps left behind.
 */
import { statSync } from 'node:fs'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { pictures } from '@quendal/window-layer/pictures'
import { vi } from 'vitest'
import { AppFaces, faceAddress, faceSvg } from '.'
import { faceWorld } from './testing/face-world'
import { plain } from './testing/plain-pictures'

// With `spy` the real functions still run but their calls are recorded, which is how the second
// benchmark counts calls of `faceAddress`.
vi.mock('./face-svg', { spy: true })

function memoryInUse(): number {
  // The flag puts `gc` only into contexts made after it is set, hence the new context below.
  setFlagsFromString('--expose-gc')
  // Twice: buffers go one collection after their owners.
  runInNewContext('gc(); gc()')
  const { heapUsed, external } = process.memoryUsage()
  // The contents of buffers lie outside the V8 heap, so `heapUsed` alone would miss them.
  return heapUsed + external
}

benchmark('Face files', async (row) => {
  const fake = createFakeLayer()
  const { files, window } = faceWorld(fake.layer)
  const svgAt = (size: number) => faceSvg({ name: 'Planner', kind: 'applet' }, size)
  const open = async () => files.current('app-a', svgAt) || files.write(window, 'app-a', svgAt)
  // Nanoseconds, so that a file written twice within one millisecond still counts as written
  // again.
  const written = () => files.files('app-a').map((file) => statSync(file, { bigint: true }).mtimeNs)

  await open()
  await fake.quiet()
  // `splice(0)` also empties the list, so the later row counts only what the second `open` draws.
  row('off-screen views for a new face', fake.drawings.splice(0).length, 2)
  row('views left afterwards', fake.counts().drawings, 0)
  const before = written()
  await open()
  row('drawings for an unchanged face', fake.drawings.length, 0)
  row('files written for it', written().filter((time, place) => time !== before[place]).length, 0)
  await fake.dispose()
})

benchmark('A home list of 50 apps with one logo', async (row) => {
  // Whatever follows a PNG's end is carried along, which makes a large file of a small picture.
  const bytes = Buffer.concat([plain(64, 64).pngSync(), Buffer.alloc(2_000_000, 1)])
  // Decoded once ahead of the first memory reading, so that whatever a first decode sets up is not
  // counted as growth.
  pictures.decode(bytes)
  let reads = 0
  const read = async () => {
    reads++
    return { bytes }
  }
  const faces = new AppFaces({ read, onProblem: console.error, pictures, redraw: async (bytes) => bytes })
  const apps = Array.from({ length: 50 }, (_, place) => ({ name: `App ${place}`, icon: 'https://apps.example/logo' }))
  // Only the length is kept, so the serialized list itself can be collected before memory is read.
  const sendList = () => JSON.stringify(apps.map((app) => faces.faceNow(app))).length

  const memoryBefore = memoryInUse()
  sendList()
  const pictureLength = (await faces.picture('https://apps.example/logo'))?.length ?? 0
  sendList()
  // The first two lists may build faces, before and after the picture arrives. Clearing here
  // leaves only the third to be counted.
  vi.mocked(faceAddress).mockClear()
  sendList()
  row('faces built when it is asked for again', vi.mocked(faceAddress).mock.calls.length, 0)
  row('network reads', reads, 1)
  // Growth is measured in picture lengths and rounded: 1.4 lengths give 1, while a copy for each
  // app would give about 50.
  row('copies of the picture in memory', Math.round((memoryInUse() - memoryBefore) / pictureLength), 1)
})

benchmark('What loads the app icons', async (row) => {
  const loaded = async (source: string, wanted: RegExp) =>
    (await bundleOf(source)).modules.filter((file) => wanted.test(file)).length
  row(
    "modules of the icons in the strip's page",
    await loaded("import '../../../renderer/strip/main'", /shared\/icons/),
    0,
  )
  row(
    'modules of theirs in a page that takes one glyph',
    await loaded("export { CheckGlyph } from '@quendal/icons'", /app-icons/),
    0,
  )
  row(
    'page modules in the drawing code',
    await loaded("export * from '@quendal/icons/app-icons'", /react|\.tsx$|feature\//),
    0,
  )
})
