/** The typesetter writes arrows of chemistry as characters that only its own font has. */
const ARROWS: Readonly<Record<string, string>> = {
  '\uE408': '⇌',
  '\uE409': '⇌',
  '\uE40A': '⇌',
  '\uE428': '←',
  '\uE429': '→',
  '\uE42A': '↔',
  '\uE42B': '⇄',
  '\uE42C': '←',
  '\uE42D': '→',
  '\uE42E': '↔',
}

export const withOrdinaryArrows = (text: string): string =>
  text.replaceAll(/[\uE408-\uE42E]/g, (sign) => ARROWS[sign] ?? sign)
