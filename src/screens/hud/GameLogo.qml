import Okey.Engine

// Four tiles that say what is played here.
ArtPicture {
    width: 600
    height: 240
    art: "ui/logo"
}
