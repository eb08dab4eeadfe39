/**
 * Ranges of Chinese, Japanese and Korean characters, which are written next to other words without a space. These are
 * code points, since Unicode assigns the dot in "col·legi" to their scripts, too.
 */
export const CJK_RANGES = String.raw`\u1100-\u11ff\u2e80-\u9fff\uac00-\ud7ff\uf900-\ufaff\uff00-\uffef\u{20000}-\u{3ffff}`

const STARTS_WITH_CJK = new RegExp(`^[${CJK_RANGES}]`, 'u')
export const startsWithCJK = (text: string) => STARTS_WITH_CJK.test(text)
