/*
 * Turns one parsed test on one field into an SQL condition. `fieldSql` gives the expression
 * together with its type, and `testSql` uses that type to cast the value compared with it, so the
 * two belong to the same field. Operators come from fixed tables, values go in as parameters.
 */
import { RestError } from '../errors'
import { refuseLongPattern } from '../nesting'
import { COMPARISONS, type Field, PATTERNS, TEXT_SEARCHES, type Test, TRUTHS } from '../parse/tree'
import { identifier, type Source, type Statement } from './statement'

interface Expression {
  readonly sql: string
  readonly type: string
}

export function fieldSql(statement: Statement, { relation, alias }: Source, { column, path }: Field): Expression {
  const type = relation.columns.find(({ name }) => name === column)?.type
  if (!type) throw new RestError('42703', `column ${relation.name}.${column} does not exist`)
  const sql = `${alias}.${identifier(column)}`
  if (path.length === 0) return { sql, type }
  // A key of digits is cast to an integer, so that the arrow picks a list item: `tags->0` becomes
  // `to_jsonb(r1."tags")->$1::text::integer`. The last arrow decides the type of the result.
  const steps = path.map(
    ({ arrow, key }) => `${arrow}${statement.value(key, /^-?\d+$/.test(key) ? 'integer' : 'text')}`,
  )
  return { sql: `(to_jsonb(${sql})${steps.join('')})`, type: path.at(-1)?.arrow === '->>' ? 'text' : 'jsonb' }
}

export function testSql(statement: Statement, { sql, type }: Expression, test: Test): string {
  // With a quantifier the one text is read as an array of the type, not as a single value.
  const operand = (value: string, valueType: string, quantifier: string | undefined) =>
    quantifier ? `${quantifier} (${statement.value(value, `${valueType}[]`)})` : statement.value(value, valueType)
  if (test.kind === 'search' || (test.kind === 'pattern' && test.operator.endsWith('match')))
    refuseLongPattern(test.value)
  switch (test.kind) {
    case 'compare':
      return `${sql} ${COMPARISONS[test.operator]} ${operand(test.value, type, test.quantifier)}`
    case 'pattern': {
      const pattern = test.operator.endsWith('like') ? test.value.replaceAll('*', '%') : test.value
      return `${sql} ${PATTERNS[test.operator]} ${operand(pattern, 'text', test.quantifier)}`
    }
    case 'search': {
      const language = test.language ? `${statement.value(test.language, 'regconfig')}, ` : ''
      const words = type === 'tsvector' ? sql : `to_tsvector(${language}${sql})`
      return `${words} @@ ${TEXT_SEARCHES[test.operator]}(${language}${statement.value(test.value, 'text')})`
    }
    case 'is':
      return `${sql} is ${TRUTHS[test.value]}`
    case 'in':
      // `in ()` is not valid SQL; `false` matches no row, and under a `not` every row.
      return test.values.length ? `${sql} in (${test.values.map((value) => statement.value(value, type))})` : 'false'
  }
}
