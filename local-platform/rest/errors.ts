/**
 * Builds the errors of the REST interface in PostgREST's form and finds the HTTP status for each.
 * The functions at the end fix code and wording for particular failures, while `RestError` carries
 * any code, PostgreSQL's own included. The status is worked out only when asked for, since it can
 * depend on whether the caller is signed in.
 */
interface ErrorBody {
  readonly code: string
  readonly message: string
  readonly details: string | null
  readonly hint: string | null
}

/** PostgREST's statuses: by the whole code, else by its class. Everything else is 400. */
const STATUSES: Readonly<Record<string, number>> = {
  PGRST000: 503,
  PGRST001: 503,
  PGRST002: 503,
  PGRST003: 504,
  PGRST101: 405,
  PGRST103: 416,
  PGRST106: 406,
  PGRST116: 406,
  PGRST117: 405,
  PGRST125: 404,
  PGRST201: 300,
  PGRST202: 404,
  PGRST203: 300,
  PGRST205: 404,
  PGRST301: 401,
  PGRST302: 401,
  PGRST303: 401,
  '23503': 409,
  '23505': 409,
  '25006': 405,
  '42883': 404,
  '42P01': 404,
  '53400': 500,
  '57P01': 503,
  P0001: 400,
  '08': 503,
  '25': 500,
  '28': 403,
  '40': 500,
  '53': 503,
  '54': 500,
  '55': 500,
  '57': 500,
  '58': 500,
  P0: 500,
  XX: 500,
}

export class RestError extends Error {
  constructor(
    readonly code: string,
    message: string,
    readonly details: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message)
  }

  get body(): ErrorBody {
    return { code: this.code, message: this.message, details: this.details, hint: this.hint }
  }

  /**
   * The first match wins. `57P01` has an entry of its own and gives 503, `57014` falls back to its
   * class `57` and gives 500, and `22P02` has neither and gives 400.
   */
  status(signedIn: boolean): number {
    // Missing privilege: signing in might help a visitor, hence 401, but not someone who is signed
    // in already.
    if (this.code === '42501') return signedIn ? 403 : 401
    // A code can carry its status: `PT404` gives 404. `PT600` is outside the pattern and ends up
    // as 400.
    if (/^PT[2-5]\d\d$/.test(this.code)) return Number(this.code.slice(2))
    return STATUSES[this.code] ?? STATUSES[this.code.slice(0, 2)] ?? 400
  }
}

export const expiredToken = () => new RestError('PGRST303', 'JWT expired')

export const notOneRow = (rows: number) =>
  new RestError('PGRST116', 'Cannot coerce the result to a single JSON object', `The result contains ${rows} rows`)

export const beyondLastRow = (offset: number, rows: number) =>
  new RestError(
    'PGRST103',
    'Requested range not satisfiable',
    `An offset of ${offset} was requested, but there are only ${rows} rows.`,
  )

export const tooManyAffected = (rows: number) =>
  new RestError('PGRST124', 'Query result exceeds max-affected preference constraint', `The query affects ${rows} rows`)

export const noAggregates = () => new RestError('PGRST123', 'Use of aggregate functions is not allowed')

/**
 * Names are sorted in a copy, so the caller's list keeps its order: `b` and `a` read as `(a, b)`.
 */
export const unknownFunction = (name: string, argumentNames: readonly string[]) =>
  new RestError(
    'PGRST202',
    `Could not find the function ${name}${argumentNames.length ? `(${argumentNames.toSorted().join(', ')})` : ' without parameters'} in the schema cache`,
  )

export const unparsable = (what: string, text: string) =>
  new RestError('PGRST100', `"failed to parse ${what} (${text})"`)
