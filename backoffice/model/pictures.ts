/** Drawings of goods. "C" is replaced by the colour. */
const drawings = {
  bottle:
    '<path fill="C" d="M51 8h18v14c0 7 9 9 9 20v60c0 6-4 10-9 10H51c-5 0-9-4-9-10V42c0-11 9-13 9-20z"/><path fill="#fff" d="M42 54h36v30H42z"/><path fill="C" d="M48 72c8-12 16-12 24 0z"/>',
  jug: '<path fill="C" d="M40 10h18v14h8c14 3 22 14 22 28v50c0 6-4 10-9 10H38c-5 0-9-4-9-10V36c0-7 4-12 11-12z"/><path fill="#fff" d="M68 36c7 4 10 9 10 18v12H68zM36 70h34v28H36z"/><circle cx="53" cy="84" r="9" fill="C"/>',
  bag: '<path fill="#f1e8d3" d="M29 12h62l-5 12 6 78c0 6-3 10-8 10H36c-5 0-8-4-8-10l6-78z"/><path fill="C" d="M33 40h54l3 44H30z"/><path fill="#fff" d="M46 62c6-11 22-11 28 0-6 11-22 11-28 0z"/>',
  box: '<path fill="C" d="M24 34l36-16 36 16v56l-36 16-36-16z"/><path fill="#fff" fill-opacity=".35" d="M24 34l36 16 36-16-36-16z"/><path fill="#fff" d="M34 56l18 8v20l-18-8z"/>',
  roll: '<rect width="80" height="52" x="20" y="36" fill="C" rx="10"/><path fill="#fff" d="M42 36c10 12 26 12 36 0v-8H42zM32 60h56v16H32z"/>',
  produce:
    '<circle cx="46" cy="70" r="26" fill="C"/><circle cx="76" cy="74" r="23" fill="C" fill-opacity=".75"/><path fill="#4f9d55" d="M46 46c2-16 12-24 28-24-2 14-12 22-28 24z"/>',
}
export type Drawing = keyof typeof drawings

/** Ends with "#" because the app appends the picture size to the address. */
export const picture = (name: Drawing, colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect width="120" height="120" fill="#fff"/>${drawings[name].replace(/"C"/g, `"${colour}"`)}</svg>`)}#`
