/*
 * Maps a two-character country code, in upper or lower case, to its flag image, and renders
 * nothing without a match.
 */
import { COUNTRY_FLAG_IMAGES } from '../../grids/columns/countryFlags';

export function flagOf(country: string | null | undefined): string | undefined {
  const code = country?.trim().toLowerCase() ?? '';
  return code.length === 2 ? COUNTRY_FLAG_IMAGES[code] : undefined;
}

export function Flag({ country }: { country: string | null | undefined }) {
  const flag = flagOf(country);
  return flag ? <img className="flag" src={flag} alt="" /> : null;
}
