import { parseJson } from '@quendal/kit/parse-json'

const INTEGER = /^-?\d+$/
const TOKENS = /\s+|"(?:[^"\\]|\\.)*"|-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?|true|false|null|[{}[\]:,]|./gs
const LARGEST_PLAIN_EXPONENT = 16
const SMALLEST_PLAIN_EXPONENT = -4

/** A number as the agent service writes it, from the digits of a JSON text; nothing for one that is too large. */
function canonicalNumber(text: string): string | undefined {
  if (INTEGER.test(text)) return text
  const number = Number(text)
  if (!Number.isFinite(number)) return undefined
  if (number === 0) return Object.is(number, -0) ? '-0.0' : '0.0'
  const [mantissa = '', power = ''] = Math.abs(number).toExponential().split('e')
  const digits = mantissa.replace('.', '')
  const exponent = Number(power)
  const sign = number < 0 ? '-' : ''
  const last = digits.length - 1
  if (exponent >= SMALLEST_PLAIN_EXPONENT && exponent < LARGEST_PLAIN_EXPONENT) {
    if (exponent >= last) return `${sign}${digits}${'0'.repeat(exponent - last)}.0`
    if (exponent >= 0) return `${sign}${digits.slice(0, exponent + 1)}.${digits.slice(exponent + 1)}`
    return `${sign}0.${'0'.repeat(-exponent - 1)}${digits}`
  }
  const size = String(Math.abs(exponent)).padStart(2, '0')
  return `${sign}${mantissa}e${exponent < 0 ? '-' : '+'}${size}`
}

/** The value in the one form that doesn't depend on how it was written; nothing when it has none. */
export function canonicalValue(value: unknown): string | undefined {
  if (value === null || typeof value === 'boolean') return String(value)
  if (typeof value === 'string') return JSON.stringify(value)
  if (typeof value === 'number') {
    if (!Number.isFinite(value)) return undefined
    return Number.isInteger(value) ? String(BigInt(value)) : canonicalNumber(String(value))
  }
  if (typeof value !== 'object') return undefined
  const parts = Array.isArray(value)
    ? value.map(canonicalValue)
    : Object.entries(value).map(([key, member]) => {
        const text = canonicalValue(member)
        return text === undefined ? undefined : `${JSON.stringify(key)}: ${text}`
      })
  if (parts.includes(undefined)) return undefined
  return Array.isArray(value) ? `[${parts.join(', ')}]` : `{${parts.join(', ')}}`
}

function canonicalToken(token: string): string | undefined {
  if (token.startsWith('"')) return JSON.stringify(parseJson(token))
  if (/^[-\d]/.test(token)) return canonicalNumber(token)
  if (token === ':' || token === ',') return `${token} `
  return /^(?:true|false|null|[{}[\]])$/.test(token) ? token : undefined
}

/** The same of a JSON text, whose members keep their order and whose numbers keep their digits. */
export function canonicalJson(text: string, value?: unknown): string | undefined {
  if (parseJson(text) === undefined) return canonicalValue(value)
  const tokens = (text.match(TOKENS) ?? []).filter((token) => token.trim() !== '').map(canonicalToken)
  return tokens.includes(undefined) ? undefined : tokens.join('') || undefined
}
