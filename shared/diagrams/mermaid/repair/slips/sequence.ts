/** A semicolon ends a statement. These have more of the message behind them, and end no sign's number, such as `#35;`. */
const INNER_SEMICOLON = /(?<!#\w{1,8});(?=[^;\n]*\S)(?!\s*\w[\w ]{0,60}--?[>x)])/g

export function withInnerSemicolons(line: string): string {
  const text = line.indexOf(':') + 1
  return text === 0 ? line : line.slice(0, text) + line.slice(text).replace(INNER_SEMICOLON, '#59;')
}

export function closeFragments(source: string): string {
  const opened = source.match(/^[ \t]*(?:alt|opt|loop|par|par_over|critical|break|rect|box)\b/gm)?.length ?? 0
  const closed = source.match(/^[ \t]*end[ \t]*$/gm)?.length ?? 0
  return source + '\nend'.repeat(Math.max(0, opened - closed))
}
