import { messageOf } from '@quendal/kit/message-of'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { Ajv, ErrorObject, ValidateFunction } from 'ajv'

export type EmittedSchema = Readonly<Record<string, unknown>>

type StructuralOutcome =
  | { readonly ok: true }
  /** The value doesn't fit the schema. */
  | { readonly ok: false; readonly detail: string }
  /** Nothing could be checked. */
  | { readonly ok: false; readonly detail: string; readonly unchecked: 'validator' | 'schema' }

const MOST_ERRORS = 8

let AjvClass: typeof Ajv | undefined
let loadFailure = ''
let loading: Promise<void> | undefined

/** Ends when the validator is there or has failed to load. After a failure the next call tries again. */
export function loadStructuralValidator(): Promise<void> {
  if (AjvClass) return Promise.resolve()
  loading ??= import('ajv')
    .then(
      (module) => {
        AjvClass = module.Ajv
      },
      (error: unknown) => {
        loadFailure = messageOf(error)
      },
    )
    .finally(() => {
      loading = undefined
    })
  return loading
}

/** Checks values against one emitted JSON Schema, which it compiles at the first of them. */
export class StructuralCheck {
  readonly #schema: EmittedSchema
  #compiled: ValidateFunction | undefined

  constructor(schema: EmittedSchema) {
    this.#schema = schema
  }

  /** A value may name its kinds or leave them out, whatever the schema says of them. */
  run(value: unknown): StructuralOutcome {
    if (!AjvClass) {
      const detail = `structural validator not loaded: ajv failed to load (${loadFailure})`
      return { ok: false, detail, unchecked: 'validator' }
    }
    try {
      this.#compiled ??= compile(AjvClass, this.#schema)
    } catch (error) {
      const detail = `emitted_json_schema failed to compile: ${messageOf(error)}`
      return { ok: false, detail, unchecked: 'schema' }
    }
    let errors: readonly Pick<ErrorObject, 'instancePath' | 'message'>[]
    try {
      errors = this.#errorsIn(this.#compiled, value)
    } catch (error) {
      // A value that contains itself, or is nested too deeply, has no end that a check could reach.
      errors = [{ instancePath: '', message: messageOf(error) }]
    }
    if (errors.length === 0) return { ok: true }
    const words = errors
      .slice(0, MOST_ERRORS)
      .map(({ instancePath, message }) => `${instancePath || '(root)'} ${message ?? ''}`.trim())
    return { ok: false, detail: `sample failed schema: ${words.join('; ')}` }
  }

  #errorsIn(check: ValidateFunction, value: unknown): readonly ErrorObject[] {
    const asItIs = errorsOf(check, value)
    const withoutKinds = asItIs.length > 0 ? errorsOf(check, withoutKindKeys(value)) : []
    const { properties } = this.#schema
    const namesKind = isRecord(properties) && Object.hasOwn(properties, KIND_KEY)
    return withoutKinds.length > 0 && namesKind ? asItIs : withoutKinds
  }
}

/**
 * Each schema has a validator of its own, which goes when the schema does: a shared one would keep whatever it has
 * compiled, and refuse a schema that is read again, since it knows its `$id` already.
 */
function compile(Validator: typeof Ajv, schema: EmittedSchema): ValidateFunction {
  const validator = new Validator({
    allErrors: true,
    strict: false,
    logger: false,
    validateSchema: false,
    validateFormats: false,
    addUsedSchema: false,
  })
  return validator.compile(schema)
}

function errorsOf(check: ValidateFunction, value: unknown): readonly ErrorObject[] {
  return check(value) ? [] : (check.errors ?? [])
}

function withoutKindKeys(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutKindKeys)
  if (!isRecord(value)) return value
  const members = Object.entries(value).filter(([key]) => key !== KIND_KEY)
  return Object.fromEntries(members.map(([key, member]) => [key, withoutKindKeys(member)]))
}
