import Okey.Engine

// The game's logo: four tiles.
ArtPicture {
    width: 600
    height: 240
    art: "ui/logo"
}
