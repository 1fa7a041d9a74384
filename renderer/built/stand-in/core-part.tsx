export default function CorePart() {
  return <span data-built-part="core">The core part is here.</span>
}
