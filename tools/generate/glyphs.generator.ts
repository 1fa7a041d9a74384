// Copies the everyday glyphs out of the icon set, so that no page loads the set for them.
import { kebabIconName } from '@quendal/icons/icon-set/kebab-name'
import { COPIED_GLYPHS, copiedModule, GENERATED_NOTE, licenceOf, pascalCase, setIcons } from './icons/sources'

export default async () => {
  const icons = setIcons()
  // The key names the export and the glyph, the value picks the drawing: `maximize` becomes
  // `MaximizeGlyph` with the shapes of `maximize-2`.
  const glyphs = Object.entries(COPIED_GLYPHS).map(([name, drawing]) => {
    // The search goes through the aliases because `name` may be an older name that was kept, while
    // `aliases` holds the set's current name as well.
    const icon = icons.find(({ aliases }) => aliases.includes(drawing))
    if (!icon) throw new Error(`The icon set has no "${drawing}".`)
    return `export const ${pascalCase(name)}Glyph = /* @__PURE__ */ createGlyph('${name}', ${JSON.stringify(icon.shapes)})`
  })
  // Only the exceptions are written out; for the other icons `kebabIconName` gives the same name
  // from the component.
  const irregular = icons.filter(({ component, name }) => kebabIconName(component) !== name)

  return {
    'shared/icons/glyphs/copied.generated.ts': copiedModule('lucide-react', licenceOf('lucide-react'), [
      "import { createGlyph } from './create-glyph'",
      '',
      ...glyphs,
    ]),
    'shared/icons/icon-set/irregular-names.generated.ts': [
      `// ${GENERATED_NOTE}`,
      '',
      "/** The icons of the set whose glyph name does not follow from their component's name. */",
      'export const IRREGULAR_NAMES: Readonly<Record<string, string>> = {',
      ...irregular.map(({ component, name }) => `  ${component}: '${name}',`).sort(),
      '}',
      '',
    ].join('\n'),
  }
}
