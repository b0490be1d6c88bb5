/** The key under which participants store their value of a custom field. */
export const toSnakeKey = (label: string): string => label.toLowerCase().replaceAll(' ', '_');
