/** Returns the key under which a participant's record stores the value of a custom field. */
export const toSnakeKey = (label: string): string => label.toLowerCase().replaceAll(' ', '_');
