import './about-box.css';

/** The product's sign with its name, in the colours of the theme. */
export const ProductLogo = () => (
    <svg className="product-logo" viewBox="0 0 184 56" role="img" aria-label="Brivon">
        <rect className="product-logo-sign" width="56" height="56" rx="14" />
        <path
            className="product-logo-trace"
            d="M10 32h7l4-17 7 29 6-22 3.5 10H46"
            fill="none"
            strokeWidth="3.8"
            strokeLinecap="round"
            strokeLinejoin="round"
        />
        <text x="70" y="40">
            Brivon
        </text>
    </svg>
);
