import { qualified, type TableDoor } from '@quendal/data/doors/declarations'
import type { Catalog, DatabaseFunction, Reference, Relation } from './catalog'
import { functionDoorOfOverloads, tableDoorOf } from './declare'
import { HOSTED_ONLY_FUNCTIONS } from './hosted-facts'
import { answerText, argumentsText, newRowText, rowText } from './type-texts'

const FOLDER = 'shared/data/tables'
const HEADING = '// Written by `npm run generate doors` from the database. Do not edit.'

type Overloads = [DatabaseFunction, ...DatabaseFunction[]]

const file = (...parts: string[]) => `${[HEADING, ...parts].join('\n\n')}\n`
const pascalCase = (name: string) => name.replace(/(?:^|_)(\w)/g, (_, letter) => letter.toUpperCase())
const union = (texts: readonly string[]) => [...new Set(texts)].join(' | ')

function literal(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(literal).join(', ')}]`
  if (typeof value === 'object' && value !== null) return `{ ${fields(value).join(', ')} }`
  return typeof value === 'string' ? `'${value}'` : String(value)
}

const fields = (record: object) =>
  Object.entries(record).flatMap(([name, value]) => (value === undefined ? [] : `${name}: ${literal(value)}`))

const lines = (open: string, items: readonly string[], close: string) =>
  items.length === 0 ? open + close : [open, ...items.map((item) => `  ${item},`), close].join('\n')

function tableText(relation: Relation): string {
  const door = tableDoorOf(relation)
  const row = `${pascalCase(relation.name)}Row`
  const type = `TableDoor<${row}, ${newRowText(relation, door, row)}>`
  return `export type ${row} = ${rowText(relation)}\n\nexport const ${door.name}: ${type} = ${lines('{', fields(door), '}')}`
}

function functionText(overloads: Overloads): string {
  const door = functionDoorOfOverloads(overloads)
  const type = `FunctionDoor<\n  ${union(overloads.map(argumentsText))},\n  ${union(overloads.map(answerText))}\n>`
  return `export const ${door.name}: ${type} = ${lines('{', fields(door), '}')}`
}

function schemaFile(relations: readonly Relation[], functions: readonly Overloads[]): string {
  const types = [...(functions.length > 0 ? ['FunctionDoor'] : []), ...(relations.length > 0 ? ['TableDoor'] : [])]
  const imports = `import type { ${types.join(', ')} } from '../doors/declarations'`
  return file(imports, ...relations.map(tableText), ...functions.map(functionText))
}

function doorListFile(functions: readonly Overloads[]): string {
  const storeDoors = functions.flatMap(([{ schema, name }]) => (schema === 'custom' ? literal(name) : []))
  const readers = functions.filter((overloads) => overloads.every(({ writes }) => !writes))
  const readerNames = readers.map(([first]) => literal(qualified(first)))
  return file(
    `/** The functions of the record store, schema \`custom\`. */\nexport const STORE_DOOR_NAMES: readonly string[] = ${lines('[', storeDoors, ']')}`,
    `const READING_DOORS: readonly string[] = ${lines('[', readerNames, ']')}`,
    '/** True unless the database marks the function stable or immutable. An unknown function may write. */\n' +
      "export const doorWrites = (schema: string, name: string) => !READING_DOORS.includes([schema, name].join('.'))",
  )
}

function stateCodes({ softDelete, archive }: TableDoor): string {
  return (softDelete ? 'd' : '') + (archive === 'archived_at' ? 'a' : archive ? 'f' : '')
}

function cardinalities(references: readonly Reference[]): Map<string, string> {
  const found = new Map<string, string>()
  const note = (parent: string, embedded: string, many: boolean) => {
    const key = `${parent}>${embedded.split('.')[1]}`
    // Where two relations meet in several ways, an embed is known to bring many only if every way does.
    found.set(key, many && found.get(key) !== '1' ? 'n' : '1')
  }
  for (const { from, to, isUnique } of references) {
    note(from, to, false)
    note(to, from, !isUnique)
  }
  return found
}

function embedMapsFile({ relations, references }: Catalog): string {
  const states = relations.map(tableDoorOf).flatMap((door) => (stateCodes(door) ? [[door.name, stateCodes(door)]] : []))
  const map = (name: string, entries: readonly string[][]) =>
    `export const ${name}: ReadonlyMap<string, string> = new Map<string, string>(${lines('[', entries.map(literal).sort(), ']')})`
  return file(
    `/** A relation's state columns: \`d\` is deleted_at, \`a\` archived_at, \`f\` is_archived. */\n${map('EMBED_ARCHIVE_STATES', states)}`,
    `/** By \`<parent>><embedded relation>\`: \`n\` brings many rows for each parent. */\n${map('EMBED_CARDINALITY', [...cardinalities(references)])}`,
  )
}

function everyFunction({ functions }: Catalog): Overloads[] {
  const built = HOSTED_ONLY_FUNCTIONS.find((hosted) =>
    functions.some((local) => qualified(local) === qualified(hosted)),
  )
  if (built) throw new Error(`The local platform has ${qualified(built)} now: take it out of HOSTED_ONLY_FUNCTIONS.`)
  const byName = Map.groupBy([...functions, ...HOSTED_ONLY_FUNCTIONS], qualified)
  return [...byName.keys()].sort().map((name) => byName.get(name) as Overloads)
}

/** The contents of every generated file, by its path from the project's root. */
export function doorFiles(catalog: Catalog): Record<string, string> {
  const functions = everyFunction(catalog)
  const schemas = new Set([...catalog.relations, ...functions.flat()].map(({ schema }) => schema))
  const declarations = [...schemas].map((name) => [
    `${FOLDER}/${name}.generated.ts`,
    schemaFile(
      catalog.relations.filter(({ schema }) => schema === name),
      functions.filter(([{ schema }]) => schema === name),
    ),
  ])
  return {
    ...Object.fromEntries(declarations),
    [`${FOLDER}/door-list.generated.ts`]: doorListFile(functions),
    [`${FOLDER}/embed-maps.generated.ts`]: embedMapsFile(catalog),
  }
}
