/** All supported CSS properties, with lengths in pixels. */
export interface TextStyle {
  fontFamily: string
  fontSize: number
  fontWeight: number
  fontStyle: string
  color: string
  textAlign: string
  textTransform: string
  textDecorationLine: string
  textDecorationStyle: string
  textDecorationColor: string
  textShadow: string
  webkitTextStrokeWidth: number
  webkitTextStrokeColor: string
  webkitTextFillColor: string
  webkitBackgroundClip: string
  backgroundImage: string
  letterSpacing: number
  wordSpacing: number
  fontKerning: string
  /** 0 means "normal". */
  lineHeight: number
  verticalAlign: string
  whiteSpace: string
  wordBreak: string
  overflowWrap: string
  direction: string
  display: string
  /** 0 means automatic. */
  width: number
  minHeight: number
  paddingTop: number
  paddingRight: number
  paddingBottom: number
  paddingLeft: number
  marginTop: number
  marginRight: number
  marginBottom: number
  marginLeft: number
  backgroundColor: string
  borderBottomColor: string
  borderBottomLeftRadius: number
  borderBottomRightRadius: number
  borderBottomStyle: string
  borderBottomWidth: number
  borderRightColor: string
  borderRightStyle: string
  borderRightWidth: number
  borderLeftColor: string
  borderLeftStyle: string
  borderLeftWidth: number
  borderTopColor: string
  borderTopLeftRadius: number
  borderTopRightRadius: number
  borderTopStyle: string
  borderTopWidth: number
  flexDirection: string
  gap: number
  flexGrow: number
  listStyleType: string
  /** Set if the line height is a number without a unit, which descendants multiply by their own font size. */
  _lineHeightMultiplier?: number
}

/** An element or a text node with its style. */
export interface StyledNode {
  /** Tag name in lower case, or "#text" for a text node. */
  tagName: string
  style: TextStyle
  children: StyledNode[]
  textContent?: string
  listMarker?: string
}

export interface LayoutBox {
  type: 'box'
  style: TextStyle
  x: number
  y: number
  width: number
  height: number
  tagName: string
  children: LayoutNode[]
  listMarker?: string
}
export interface LayoutText {
  type: 'text'
  text: string
  /** Left end, or right end if the direction is "rtl". */
  x: number
  /** The baseline. */
  y: number
  width: number
  style: TextStyle
}
export type LayoutNode = LayoutBox | LayoutText

export interface TextLine {
  y: number
  text: string
}
export interface TextLayout {
  layoutRoot: LayoutBox
  height: number
}
export interface LayoutResult extends TextLayout {
  lines: TextLine[]
}

export type Accuracy = 'performance' | 'balanced'
export interface LayoutDebugEvent {
  type: 'measure-word' | 'line-commit' | 'line-wrap'
  message: string
  data: Record<string, unknown>
}
export type DebugCallback = (event: LayoutDebugEvent) => void
