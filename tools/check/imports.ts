import { existsSync, globSync, readFileSync } from 'node:fs'
import { join, normalize, relative } from 'node:path'
import { parseSync } from 'vite'
import { FAMILIES, LATE_PARTS, PACKAGES } from '../../shared/packages'
import { PROJECT_FOLDER } from '../project'

interface Import {
  /** The file that imports, from the project's folder. */
  readonly from: string
  /** The file or folder that is imported, likewise. */
  readonly to: string
  readonly isLazy: boolean
}

const DESIGN_SYSTEM = 'shared/design-system'

/** Under all pieces of the design system; it imports none. */
const GROUND = `${DESIGN_SYSTEM}/base`

const isIn = (path: string, folder: string) => path === folder || path.startsWith(`${folder}/`)
export const isForTests = (path: string) => /\.(test|bench)\.|\/testing(\/|$)/.test(path)
const isTool = (path: string) => isForTests(path) || isIn(path, 'tools') || isIn(path, 'local-platform')

/** Which sides of the application may not know each other, and what to do instead. */
const WALLS: readonly { sides: readonly string[]; mayNotKnow: string; instead: string }[] = [
  {
    sides: ['renderer', 'bridges', 'window-layer', 'shared'],
    mayNotKnow: 'main',
    instead: 'Only the desktop process knows main/. Move what both need to shared/ or bridges/.',
  },
  {
    sides: ['main', 'bridges', 'window-layer', 'shared'],
    mayNotKnow: 'renderer',
    instead: 'Only pages know renderer/. Move what both need to shared/ or bridges/.',
  },
  {
    sides: ['window-layer'],
    mayNotKnow: 'bridges',
    instead: 'The window layer carries channels without knowing them.',
  },
  {
    sides: ['shared'],
    mayNotKnow: 'bridges',
    instead: 'Describe what you need of a bridge as a small type of your own.',
  },
  { sides: ['renderer'], mayNotKnow: 'window-layer', instead: 'A page reaches the desktop through its bridge alone.' },
]

/** Each folder whose own folders are in order, with that order. */
const ORDERS: readonly (readonly [folder: string, parts: readonly string[]])[] = [
  ['shared', PACKAGES],
  ...Object.entries(FAMILIES).map(([name, families]) => [`shared/${name}`, families] as const),
]

/** How this import runs against the order of packages, or of the families of one; nothing when it runs with it. */
function againstTheOrder(from: string, to: string): string | undefined {
  for (const [folder, parts] of ORDERS) {
    const placeOf = (path: string) => parts.findIndex((part) => isIn(path, `${folder}/${part}`))
    const own = placeOf(from)
    const other = placeOf(to)
    if (own !== -1 && other > own) return `${folder}/${parts[other]} comes after ${folder}/${parts[own]}`
  }
  return undefined
}

/** Only these take the whole design system: what stored pages import, and the test of its names. */
const TAKES_ALL = /^shared\/(code-runtime\/scope\b|design-system\/index\.test\.ts$)/

/** Why this import is not allowed; nothing when it is. */
export function refusalOf({ from, to, isLazy }: Import): string | undefined {
  if ((to === DESIGN_SYSTEM || to === `${DESIGN_SYSTEM}/index.ts`) && !TAKES_ALL.test(from)) {
    return "The index brings the whole design system. Import the one piece, as in '@quendal/design-system/button'."
  }
  if (isTool(from)) return undefined
  if (isTool(to)) return 'Only tests and tools use the local platform and the test support.'

  const wall = WALLS.find(({ sides, mayNotKnow }) => isIn(to, mayNotKnow) && sides.some((side) => isIn(from, side)))
  if (wall) return wall.instead
  const startsTheWindowLayer = from === 'main/index.ts' || isIn(from, 'window-layer')
  if (isIn(to, 'window-layer') && !isIn(to, 'window-layer/port') && !startsTheWindowLayer) {
    return 'Take what you need from the port; only main/index starts the real layer.'
  }

  const broken = isLazy && LATE_PARTS.includes(from) ? undefined : againstTheOrder(from, to)
  if (broken) return `${broken} in shared/packages.ts. Move what both need below both.`
  if (isIn(from, GROUND) && isIn(to, DESIGN_SYSTEM) && !isIn(to, GROUND)) {
    return 'base/ lies under all pieces of the design system, so it imports none.'
  }
  return undefined
}

/** What makes a short path like `@quendal/design-system/dialog` lead to two places. */
export function clashingNames(families: Readonly<Record<string, readonly string[]>>): string[] {
  const names = Object.keys(families)
  const places = new Map(names.map((name) => [name, [name]]))
  for (const [family, entries] of Object.entries(families)) {
    const pieces = new Set(
      entries.filter((entry) => !/\.(css|test|bench)\b/.test(entry)).map((entry) => entry.replace(/\..*/, '')),
    )
    for (const piece of pieces) places.set(piece, [...(places.get(piece) ?? []), `${family}/${piece}`])
  }
  return [...places.values()]
    .filter((found) => found.length > 1)
    .map((found) => `One name, two places: ${found.join(', ')}`)
}

/** Where the list of a package's families and its folders differ: nothing would hold these to the order. */
export function unplacedFamilies(name: string, families: readonly string[], files: readonly string[]): string[] {
  const folder = new RegExp(`^shared/${name}/([^/]+)/`)
  const found = new Set(files.filter((file) => !isForTests(file)).flatMap((file) => folder.exec(file)?.[1] ?? []))
  return [...found.symmetricDifference(new Set(families))].map((family) =>
    found.has(family)
      ? `shared/${name}/${family} has no place among the families in shared/packages.ts.`
      : `shared/packages.ts names a family that isn't there: shared/${name}/${family}`,
  )
}

type Aliases = Readonly<Record<string, readonly string[]>>

export function readAliases(): Aliases {
  const text = readFileSync(join(PROJECT_FOLDER, 'tsconfig.json'), 'utf8')
  return JSON.parse(text.replaceAll(/^\s*\/\/.*$/gm, '')).compilerOptions.paths
}

const exists = (path: string) =>
  ['', '.ts', '.tsx'].some((ending) => existsSync(join(PROJECT_FOLDER, `${path}${ending}`)))

/** The file or folder behind an import; nothing for a library. */
export function targetOf(from: string, specifier: string, aliases: Aliases): string | undefined {
  if (specifier.startsWith('.')) return normalize(join(from, '..', specifier))
  const exact = aliases[specifier]?.[0]
  if (exact) return normalize(exact)
  const [alias, folders] =
    Object.entries(aliases).find(([key]) => key.endsWith('*') && specifier.startsWith(key.slice(0, -1))) ?? []
  if (!alias || !folders) return undefined
  return folders.map((folder) => normalize(folder.replace('*', specifier.slice(alias.length - 1)))).find(exists)
}

function importsOf(from: string, aliases: Aliases): Import[] {
  const text = readFileSync(join(PROJECT_FOLDER, from), 'utf8')
  const { module } = parseSync(from, text)
  const lazy = module.dynamicImports.map(({ moduleRequest: { start, end } }) => text.slice(start + 1, end - 1))
  const plain = [
    ...module.staticImports.map((one) => one.moduleRequest.value),
    ...module.staticExports.flatMap((one) => one.entries.flatMap((entry) => entry.moduleRequest?.value ?? [])),
  ]
  const found = (specifiers: readonly string[], isLazy: boolean) =>
    [...new Set(specifiers)].flatMap((specifier) => {
      const to = targetOf(from, specifier, aliases)
      return to === undefined ? [] : { from, to, isLazy }
    })
  return [...found(plain, false), ...found(lazy, true)]
}

/** Style sheets that look for class names where nothing is: the page then lacks these classes, and no tool says so. */
function deadSources(): string[] {
  const sheets = globSync('{renderer,shared,tools}/**/*.css', { cwd: PROJECT_FOLDER })
  return sheets.flatMap((sheet) => {
    const named = readFileSync(join(PROJECT_FOLDER, sheet), 'utf8').matchAll(/^@source '(.*)';$/gm)
    return [...named]
      .map(([, path = '']) => join(sheet, '..', path))
      .filter((path) => globSync(path, { cwd: PROJECT_FOLDER }).length === 0)
      .map((path) => `${sheet} names a source that isn't there: ${path}`)
  })
}

/** Pieces of some packages are imported by their names alone, so no two of those families may hold one name. */
function clashingFamilies(name: string, aliases: Aliases): string[] {
  const [folder = '', ...families] = (aliases[`@quendal/${name}/*`] ?? []).map((target) =>
    normalize(target).slice(0, -2),
  )
  const entriesOf = (family: string) => globSync('*', { cwd: join(PROJECT_FOLDER, family) })
  return clashingNames(Object.fromEntries(families.map((family) => [relative(folder, family), entriesOf(family)])))
}

/** All that breaks a rule, a line each. */
export function brokenImportRules(): string[] {
  const aliases = readAliases()
  const sides = ['main', 'renderer', 'bridges', 'window-layer', 'shared', 'tools']
  const files = sides.flatMap((side) => globSync(`${side}/**/*.{ts,tsx}`, { cwd: PROJECT_FOLDER }))
  const refused = files
    .flatMap((file) => importsOf(file, aliases))
    .flatMap((one) => {
      const refusal = refusalOf(one)
      return refusal === undefined ? [] : `${one.from} imports ${one.to}. ${refusal}`
    })

  return [
    ...refused,
    ...Object.entries(FAMILIES).flatMap(([name, families]) => unplacedFamilies(name, families, files)),
    ...PACKAGES.flatMap((name) => clashingFamilies(name, aliases)),
    ...deadSources(),
  ]
}
