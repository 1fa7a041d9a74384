import type { NodePath, PluginAPI, PluginObject, types } from '@babel/core'
import { ownValue } from '@quendal/kit/own-value'
import type { MediaRewrite } from './code-graph'

interface MediaComponent {
  readonly component: string
  /** The property that takes the address. */
  readonly address: string
}

/** The parts of the kind kit that draw plain media elements. */
const MEDIA_KIT_COMPONENTS: Readonly<Record<string, MediaComponent>> = {
  img: { component: 'KindImage', address: 'image' },
  video: { component: 'KindVideo', address: 'video' },
  audio: { component: 'KindAudio', address: 'audio' },
  iframe: { component: 'KindEmbed', address: 'url' },
}

const pathOf = (component: string) => `@/components/kind-kit/${component}`

const VARIANTS = /^(?:[a-z0-9-]+:)+/
/** The kit's parts keep their own shape. */
const SHAPE_CLASS = /^(?:object|aspect|h|min-h|size|max-h)-/

/** In pixels. */
export function maxHeightOfClass(name: string): number | undefined {
  const [, pixels, steps] = /^max-h-(?:\[(\d+(?:\.\d+)?)px\]|(\d+(?:\.\d+)?))$/.exec(name.replace(VARIANTS, '')) ?? []
  if (pixels !== undefined) return Math.round(Number(pixels))
  return steps === undefined ? undefined : Math.round(Number(steps) * 4)
}

type AttributeValue = types.JSXAttribute['value']

const expressionIn = (value: AttributeValue) => (value?.type === 'JSXExpressionContainer' ? value.expression : value)

/** A text that is written out; of a template also the piece before its first value. */
function fixedStart(value: AttributeValue): string | undefined {
  const written = expressionIn(value)
  if (written?.type === 'StringLiteral') return written.value
  return written?.type === 'TemplateLiteral' ? (written.quasis[0]?.value.cooked ?? undefined) : undefined
}

function fixedText(value: AttributeValue): string | undefined {
  const written = expressionIn(value)
  return written?.type === 'TemplateLiteral' && written.expressions.length > 0 ? undefined : fixedStart(value)
}

function pixelsOf(node: types.Node | null | undefined): number | undefined {
  if (node?.type === 'NumericLiteral') return node.value
  const [, digits] = (node?.type === 'StringLiteral' && /^(\d+)(?:px)?$/.exec(node.value)) || []
  return digits === undefined ? undefined : Number(digits)
}

function maxHeightOfStyle(value: AttributeValue): number | undefined {
  const style = expressionIn(value)
  if (style?.type !== 'ObjectExpression') return undefined
  const property = style.properties.find(
    (one) => one.type === 'ObjectProperty' && one.key.type === 'Identifier' && one.key.name === 'maxHeight',
  )
  return property?.type === 'ObjectProperty' ? pixelsOf(property.value) : undefined
}

const attributeName = ({ name }: types.JSXAttribute) =>
  name.type === 'JSXNamespacedName' ? `${name.namespace.name}:${name.name.name}` : name.name

const tagOf = (node: types.Node) =>
  node.type === 'JSXElement' && node.openingElement.name.type === 'JSXIdentifier'
    ? node.openingElement.name.name
    : undefined

const plainAttributes = ({ openingElement }: types.JSXElement) =>
  openingElement.attributes.filter((attribute) => attribute.type === 'JSXAttribute')

const addressIn = (element: types.JSXElement) =>
  plainAttributes(element).find((attribute) => attributeName(attribute) === 'src')?.value

function addressOf(tag: string, element: types.JSXElement): AttributeValue {
  const own = addressIn(element)
  if (own || (tag !== 'video' && tag !== 'audio')) return own
  for (const child of element.children) {
    const address = child.type === 'JSXElement' && tagOf(child) === 'source' ? addressIn(child) : undefined
    if (address) return address
  }
  return undefined
}

interface KeptLook {
  readonly kept: readonly types.JSXAttribute[]
  readonly className: string
  readonly maxHeight: number | undefined
  readonly dropped: readonly string[]
}

/** What the element's attributes mean to a part of the kit. */
function lookOf(tag: string, attributes: readonly types.JSXAttribute[]): KeptLook {
  const kept: types.JSXAttribute[] = []
  const classes: string[] = []
  const dropped: string[] = []
  let heightOfClass: number | undefined
  let heightOfStyle: number | undefined
  for (const attribute of attributes) {
    const name = attributeName(attribute)
    const written = name === 'className' ? fixedText(attribute.value) : undefined
    if (name === 'src') continue
    if (name === 'key' || name === (tag === 'img' ? 'alt' : 'title')) kept.push(attribute)
    else if (written === undefined) dropped.push(name)
    if (name === 'style') heightOfStyle ??= maxHeightOfStyle(attribute.value)
    if (name === 'height') heightOfStyle ??= pixelsOf(expressionIn(attribute.value))
    for (const one of written?.split(/\s+/).filter(Boolean) ?? []) {
      heightOfClass ??= maxHeightOfClass(one)
      const list = SHAPE_CLASS.test(one.replace(VARIANTS, '')) ? dropped : classes
      list.push(one)
    }
  }
  return { kept, className: classes.join(' '), maxHeight: heightOfClass ?? heightOfStyle, dropped }
}

/** Draws plain media elements by the parts of the kind kit, which have a frame, actions and a face for failures. */
export const mediaKit =
  (file: string, rewrites: MediaRewrite[]) =>
  ({ types: t }: PluginAPI): PluginObject => {
    /** The parts in use, by the names that the file has for them. */
    const parts = new Map<string, string>()
    /** For parts whose own name means something else in the file. */
    const otherNames = new Map<string, string>()

    function localNameOf(component: string, { scope }: NodePath): string {
      const binding = scope.getBinding(component)
      const declaration = binding?.path.parent
      const isPart = declaration?.type === 'ImportDeclaration' && declaration.source.value === pathOf(component)
      if (!binding || isPart) return component
      const name = otherNames.get(component) ?? scope.getProgramParent().generateUid(component)
      otherNames.set(component, name)
      return name
    }

    const attribute = (name: string, value: AttributeValue) => t.jsxAttribute(t.jsxIdentifier(name), value)

    function JSXElement(path: NodePath<types.JSXElement>) {
      const { node } = path
      const tag = tagOf(node)
      const part = ownValue(MEDIA_KIT_COMPONENTS, tag)
      const attributes = plainAttributes(node)
      if (!tag || !part || attributes.length < node.openingElement.attributes.length) return
      if (path.findParent((parent) => tagOf(parent.node) === 'svg')) return
      const address = addressOf(tag, node)
      if (!address || (tag === 'img' && /^\s*data:/i.test(fixedStart(address) ?? ''))) return

      const { kept, className, maxHeight = 0, dropped } = lookOf(tag, attributes)
      const local = localNameOf(part.component, path)
      parts.set(local, part.component)
      const hasAlt = kept.some((one) => attributeName(one) === 'alt')
      const drawn = t.jsxOpeningElement(
        t.jsxIdentifier(local),
        [
          attribute(part.address, address),
          ...kept,
          ...(tag === 'img' && !hasAlt ? [attribute('alt', t.stringLiteral(''))] : []),
          ...(className ? [attribute('className', t.stringLiteral(className))] : []),
          ...(maxHeight > 0 && tag !== 'audio'
            ? [attribute('maxHeight', t.jsxExpressionContainer(t.numericLiteral(maxHeight)))]
            : []),
          ...(path.scope.getBinding('runAction')
            ? [attribute('runAction', t.jsxExpressionContainer(t.identifier('runAction')))]
            : []),
        ],
        true,
      )
      rewrites.push({ file, line: node.loc?.start.line ?? 0, from: tag, to: part.component, dropped })
      path.replaceWith(t.inherits(t.jsxElement(drawn, null, []), node))
    }

    return {
      name: 'code-runtime-media-kit',
      visitor: {
        JSXElement,
        Program: {
          exit(program) {
            for (const [local, component] of parts) {
              if (program.scope.getBinding(local)) continue
              const specifier = t.importSpecifier(t.identifier(local), t.identifier(component))
              program.unshiftContainer('body', t.importDeclaration([specifier], t.stringLiteral(pathOf(component))))
            }
          },
        },
      },
    }
  }
