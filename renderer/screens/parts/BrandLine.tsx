/*
 * Renders the logo beside two captions; each text is also its React key, so they must differ.
 */
import brandLogoImage from '../../../assets/brandLogoImage.png';

export function BrandLine({ texts }: { texts: [string, string] }) {
  return (
    <div className="brand-line">
      <img src={brandLogoImage} alt="" />
      {texts.map((text) => (
        <span key={text} className="caption one-line">
          {text}
        </span>
      ))}
    </div>
  );
}
