import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import { useEffect, useState } from 'react';
import { keptCover } from './newsCache';

/** A cover from the cache where that holds it, and an icon in place of one that is missing or broken. */
export function CachedCoverImage({ src, icon: Icon }: { src: string | undefined; icon: SvgIconComponent }) {
  const [kept, setKept] = useState<{ src: string; address: string }>();
  const [failed, setFailed] = useState<string>();

  useEffect(() => {
    if (!src) return;
    let address: string | null | undefined;
    void keptCover(src).then((picture) => {
      if (!picture || address === null) return;
      address = URL.createObjectURL(picture);
      setKept({ src, address });
    });
    return () => {
      if (address) URL.revokeObjectURL(address);
      address = null;
    };
  }, [src]);

  const shown = kept && kept.src === src ? kept.address : src;
  if (!shown || shown === failed) {
    return (
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          flexShrink: 0,
          width: 48,
          height: 48,
          borderRadius: 2,
          bgcolor: 'secondary.main',
        }}
      >
        <Icon />
      </Box>
    );
  }
  return (
    <Box
      component="img"
      alt=""
      src={shown}
      onError={() => setFailed(shown)}
      sx={{
        flexShrink: 0,
        width: 128,
        height: 92,
        objectFit: 'cover',
        borderRadius: 2,
        border: 1,
        borderColor: 'divider',
      }}
    />
  );
}
