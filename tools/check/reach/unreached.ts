import { Reach, type Sources } from './reach'
import { ALL } from './source-module'

export interface Question {
  readonly sources: Sources
  /** The files whose exports are judged. */
  readonly files: readonly string[]
  readonly entries: readonly string[]
  /** Names of exports that stay although no entry reaches them. */
  readonly kept: readonly string[]
  /** Whether a test or a tool holds this word, and so may import what is called that. */
  isSaidElsewhere(word: string): boolean
}

interface Export {
  readonly file: string
  readonly name: string
  /** The name of its declaration. */
  readonly declared: string
}

const KEPT_PLACE = 'tools/check/reach/kept.ts'

const calledName = ({ name, declared }: Export) => (name === 'default' ? declared : name)

/** What a file declares and exports. What it only hands on is judged where it stands. */
function ownExports(file: string, { moduleOf }: Sources): Export[] {
  const exports = [...(moduleOf(file)?.exports ?? [])]
  return exports.flatMap(([name, declared]) => (typeof declared === 'string' ? { file, name, declared } : []))
}

/** The places of what others import or hand on, whether or not anybody reaches those. */
function takenPlaces(files: readonly string[], { moduleOf, fileOf }: Sources): ReadonlySet<string> {
  return new Set(
    files.flatMap((file) => {
      const { imports = [], exports = [], handedOn = [] } = moduleOf(file) ?? {}
      const taken = [...imports, ...exports].flatMap(([, one]) => (typeof one === 'string' ? [] : one))
      return [...taken, ...handedOn.map((from) => ({ from, name: ALL }))].map(
        ({ from, name }) => `${fileOf(file, from)} ${name}`,
      )
    }),
  )
}

/** Says of each file which of its exports nobody needs, and what to do about them. */
export function unreachedExports({ sources, files, entries, kept, isSaidElsewhere }: Question): string[] {
  const exports = files.flatMap((file) => ownExports(file, sources))
  const reach = new Reach(sources)
  for (const entry of entries) reach.addEntry(entry)
  // Types that are added to those of other files hold everywhere, without an import.
  for (const file of files)
    if (/^declare (module|global)\b/m.test(sources.moduleOf(file)?.running ?? '')) reach.addFile(file)
  const isReached = ({ file, name }: Export) => reach.hasExport(file, name)

  const stay = exports.filter((one) => kept.includes(calledName(one)) && !isReached(one))
  const needless = kept.filter((name) => !stay.some((one) => calledName(one) === name))
  for (const { file, name } of stay) reach.addExport(file, name)

  const taken = takenPlaces(files, sources)
  const isTaken = ({ file, name }: Export) =>
    isSaidElsewhere(name) || taken.has(`${file} ${name}`) || taken.has(`${file} ${ALL}`)
  const open = exports.filter((one) => !isReached(one))
  const isUsedInside = ({ file, declared }: Export) => reach.hasDeclaration(file, declared)
  const listed = (found: readonly Export[], advice: string) =>
    [...Map.groupBy(found, ({ file }) => file)].map(
      ([file, ones]) => `${file}: ${[...new Set(ones.map(calledName))].join(', ')}. ${advice}`,
    )
  return [
    ...listed(
      open.filter((one) => !isUsedInside(one)),
      `No entry of the application reaches this, and tests don't count. Delete it, or say in ${KEPT_PLACE} why it stays.`,
    ),
    ...listed(
      open.filter((one) => isUsedInside(one) && !isTaken(one)),
      'Only this file uses it. Take the word "export" away.',
    ),
    ...needless.map((name) => `${KEPT_PLACE} names ${name}, which is reached by now, or gone. Take it off the list.`),
  ]
}
