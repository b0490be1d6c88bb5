/** The key under which participants hold their value of a custom field. */
export const customFieldKey = (label: string): string => label.toLowerCase().replaceAll(' ', '_');
