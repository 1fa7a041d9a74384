export default function OldForms() {
  return <p>This is how the page for forms looked in its first year. Nobody should see it any more.</p>
}
