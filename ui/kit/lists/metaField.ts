/** Metadata, such as a number of members. */
export interface MetaFieldData {
  icon?: string | null
  count?: number | string | null
  text: string
}
