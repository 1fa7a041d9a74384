const ESCAPES: Readonly<Record<string, string>> = { b: '\b', f: '\f', n: '\n', r: '\r', t: '\t' }

/** What a string says, from the signs between its quotes. */
export const stringText = (inside: string): string =>
  inside.includes('\\')
    ? inside.replace(/\\(?:u([\da-f]{4})|(.))/gis, (_, hex?: string, sign = '') =>
        hex ? String.fromCharCode(Number.parseInt(hex, 16)) : (ESCAPES[sign] ?? sign),
      )
    : inside
